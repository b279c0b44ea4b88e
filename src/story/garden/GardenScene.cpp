/*
 * Sets up a garden from its saved things and switches between its grounds. InitGarden gathers the
 * elements below this object, gives them their saved looks and shows the setup at once; GetElement
 * and EnableAllButton work on the list it gathered, so it has to run first. ChangeBackground fades
 * the old ground out over the new one, along with the objects that belong to the setups.
 */
#include "story/garden/GardenScene.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Distinct.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Widget.h"
#include "story/garden/GardenData.h"
#include "story/garden/RuntimeGardenElement.h"

DESCRIBE_RECORD(GardenScene::BackgroundConfig, id, background, objects)
DESCRIBE(GardenScene, backgrounds, background1, background2, onlookers, view)

void GardenScene::Validate() const {
  if (backgrounds.empty()) throw std::runtime_error("There are no background assigned");
  if (!background1) throw std::runtime_error("background 1 is not assigned");
  if (!background2) throw std::runtime_error("background 2 is not assigned");
  if (!view) throw std::runtime_error("view is not assigned");
  constexpr bool inactiveToo = true;
  // Saved records and GetElement find an element by its id alone, so two with the same id could
  // not be told apart. Inactive ones count, since InitGarden takes them too.
  NeedDistinct(Owner().FindAllBelow<RuntimeGardenElement>(inactiveToo), &RuntimeGardenElement::id);
}

void GardenScene::InitGarden(const std::vector<GardenElement>& placed, int setup) {
  constexpr bool inactiveToo = true;
  elements = Owner().FindAllBelow<RuntimeGardenElement>(inactiveToo);
  for (const Ref<RuntimeGardenElement>& element : elements) {
    const auto record = std::ranges::find(placed, element->id, &GardenElement::id);
    // An element without a record gets -1 and is not placed yet. A record whose id fits no element
    // is passed over.
    element->Init(record == placed.end() ? -1 : record->decorationIndex);
  }
  ChangeBackground(setup, AppearanceType::instant, 0);
}

RuntimeGardenElement* GardenScene::GetElement(const std::string& elementName) const {
  for (const Ref<RuntimeGardenElement>& element : elements) {
    if (element && element->id == elementName) return element.Get();
  }
  LogError("Wrong element name in parameter " + elementName);
  return nullptr;
}

void GardenScene::EnableAllButton(bool enabled) {
  for (const Ref<RuntimeGardenElement>& element : elements) element->EnableButton(enabled);
  for (const Ref<SceneObject>& onlooker : onlookers) onlooker->SetActive(enabled);
}

int GardenScene::FindSetup(const std::string& id) const {
  const auto found = std::ranges::find(backgrounds, id, &BackgroundConfig::id);
  return found == backgrounds.end() ? -1 : static_cast<int>(found - backgrounds.begin());
}

void GardenScene::ChangeBackground(int setup, AppearanceType appearance, float time) {
  const int last = static_cast<int>(backgrounds.size()) - 1;
  // A setup out of range still gives a ground: the -1 of FindSetup becomes 0, and with three
  // backgrounds 7 becomes 2. Validate has made sure that there is at least one.
  const BackgroundConfig& shown = backgrounds[std::clamp(setup, 0, last)];
  time = appearance == AppearanceType::instant ? 0 : time / 2;  // the rest is for the old ground
  // A former fade would otherwise go on changing background2, and switch it off in the middle of
  // the new one.
  change.Cancel();
  // The upper image must take over the old picture before background1 gets the new one, or there
  // would be nothing to fade from.
  background2->SetPicture(background1->picture);
  background2->color.a = 1;
  background2->Owner().SetActive(appearance != AppearanceType::instant);
  background1->SetPicture(shown.background);
  for (const BackgroundConfig& other : backgrounds) {
    for (const Ref<SceneObject>& object : other.objects) {
      // What counts is whether the shown setup lists the object. One that belongs to both the old
      // and the new setup therefore stays visible.
      RuntimeGardenElement::Show(object, std::ranges::count(shown.objects, object) > 0, time);
    }
  }
  if (appearance == AppearanceType::instant) return;
  change = TintTo(Ref<Graphic>(background2), {1, 1, 1, 0}, ColorPart::Alpha, {.seconds = time},
      Do([this] { background2->Owner().SetActive(false); }));
}

Vec2 GardenScene::Reach() const {
  // The size is multiplied by the scale of the parent: a ground 1000 wide under a scale of 1.5
  // reaches 1500.
  return background1->Get<Widget>().Size() * Vec2(background1->Owner().Parent()->scale);
}
