/*
 * Turns the names that dialogues use into objects and pictures, and fills the object that presents
 * a picture with its title. GetObject first looks for a template of that name and otherwise puts
 * the picture from GetSprite on a copy of heldPicture. Validate makes sure that the templates
 * needed for this are there.
 */
#include "story/dialogue/PropsRepository.h"

#include <stdexcept>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "story/dialogue/CopyByName.h"

DESCRIBE(PropsRepository, objectToSpawn, heldPicture)
DESCRIBE(PresentationObject, image, titleText)

SceneObject* PropsRepository::GetObject(const std::string& objectName) const {
  // A template wins over a picture of the same name.
  if (SceneObject* copy = CopyByName(objectToSpawn, objectName)) return copy;
  const Ref<Picture> picture = GetSprite(objectName);
  if (!picture) {
    LogError("There is no prop named " + objectName);
    return nullptr;
  }
  SceneObject& held = heldPicture->Instantiate();
  held.name = objectName;
  held.Get<Image>().SetPicture(picture);
  // The size is taken from the picture, so this must follow SetPicture.
  held.Get<Image>().SetNativeSize();
  return &held;
}

Ref<Picture> PropsRepository::GetSprite(const std::string& id) const {
  if (id.empty()) return nullptr;
  // The order decides between equal names: one that is in both folders comes from props/.
  for (const std::string folder : {"props/", "dialogue/"}) {
    if (Picture::Exists(folder + id)) return App::State<Content>().Get<Picture>(folder + id);
  }
  return nullptr;
}

void PropsRepository::Validate() const {
  // GetObject uses heldPicture without a check, so a missing one has to be found here.
  for (const Ref<Template>& object : objectToSpawn) {
    if (!object) throw std::runtime_error("There is an object to spawn missing in objects list");
  }
  if (!heldPicture) throw std::runtime_error("There is no template for things that are held");
}

void PresentationObject::PresentObject(const Ref<Picture>& sprite, const std::string& text,
    Vec2 scale, Vec2 textScale, float textYPos) {
  image->SetPicture(sprite);
  image->Owner().scale = Vec3(scale, 1);
  titleText->SetText(text);
  // The offset is added to where the title already lies, while the scales replace the old ones.
  titleText->Owner().position.y += textYPos;
  titleText->Owner().scale = Vec3(textScale, 1);
}
