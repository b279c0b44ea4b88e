#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

class Image;
class Picture;
class Template;
class Text;

// The things that dialogues name. Every picture of content/art/props/ and dialogue/ is there by its
// own name, and can be held; what can do more than that is a template.
class PropsRepository : public Component {
  COMPONENT(PropsRepository, Component)

 public:
  SceneObject* GetObject(const std::string& objectName) const;  // a new one; null when unknown
  Ref<Picture> GetSprite(const std::string& id) const;          // null when there is none

 private:
  void Validate() const override;

  std::vector<Ref<Template>> objectToSpawn;
  Ref<Template> heldPicture;  // for things that are a picture alone
};

// Shows everybody a picture and its title.
class PresentationObject : public Component {
  COMPONENT(PresentationObject, Component)

 public:
  void PresentObject(const Ref<Picture>& sprite, const std::string& text, Vec2 scale,
      Vec2 textScale, float textYPos);

 private:
  Ref<Image> image;
  Ref<Text> titleText;
};
