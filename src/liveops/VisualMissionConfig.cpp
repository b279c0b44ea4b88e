/*
 * Turns the look that the server sends with a mission into a story with translated texts, colors
 * and pictures. Load returns at once, while pictures that aren't packaged with the game may still
 * be on their way. Loader puts each of them into its field when it comes, and the story owns what
 * was downloaded. Whoever shows the story asks BundlesDownloaded first whether enough of it is
 * there.
 */
#include "liveops/VisualMissionConfig.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "library/StringExtensions.h"
#include "model/AssetBundleModule.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "net/downloads/CDNDownloader.h"
#include "protocol/Messages.h"

namespace {

constexpr char separator = '@';

// Where the content host has them, and under which name the model has their version.
struct PictureFolder {
  const char* path;
  const char* version;
};
constexpr PictureFolder backgrounds{"LiveOpsAssets/Backgrounds/Backgrounds", "background"};
constexpr PictureFolder puzzles{"LiveOpsAssets/Puzzle/Puzzle", "puzzle"};
constexpr PictureFolder rewards{"LiveOpsAssets/Reward/Reward", "reward"};

// In the order of VisualMissionType.
constexpr PictureFolder storyFolders[] = {backgrounds, {"LiveOpsAssets/Map/Map", "map"}, puzzles,
    {"LiveOpsAssets/Elements/Elements", "elements"}, puzzles};

Color FromHex(int color) {
  // Takes one byte of the number and scales it to 0..1: 0xE2566B gives 226, 86 and 107, or about
  // 0.89, 0.34 and 0.42. The color is always opaque.
  const auto part = [color](int shift) { return static_cast<float>(color >> shift & 0xFF) / 255; };
  return {part(16), part(8), part(0), 1};
}

std::vector<std::string> GetTexts(const std::string& serialized) {
  std::vector<std::string> texts = StringExtensions::SplitToList(serialized, separator);
  // Each text is passed as its own fallback, so plain words can stand where a key is expected.
  for (std::string& text : texts) text = Translate(text, text);
  return texts;
}

}  // namespace

// Lives only during Load and holds the story for that time. The downloads it starts hold the story
// weakly, so they don't keep it alive.
struct VisualMissionConfig::Loader {
  // Into a field of the story, whenever the picture comes.
  void LoadSprite(const std::string& name, const PictureFolder& folder, Ref<Picture>& to) const {
    // No name means no picture: the field stays null.
    if (name.empty()) return;
    const std::string packaged = "stories/" + name;
    // A packaged picture is there at once, needs no version and belongs to the game's content, so
    // it isn't added to downloaded.
    if (Picture::Exists(packaged)) {
      to = App::State<Content>().Get<Picture>(packaged);
      return;
    }
    const uint32_t version =
        ModelManager::GetModule<AssetBundleModule>()->GetVisualMissionsBundleVersion(
            folder.version);
    CDNDownloader::DownloadSprite(name, folder.path, version,
        [story = std::weak_ptr(story), &to](std::unique_ptr<Picture> picture) {
          const auto waiting = story.lock();
          if (!waiting) return;
          // Set before the move, which empties the pointer. The picture itself doesn't change its
          // place, so the field stays valid for as long as the story keeps downloaded.
          to = *picture;
          waiting->downloaded.push_back(std::move(picture));
        });
  }

  void LoadSprites(const std::string& serialized, const PictureFolder& folder,
      std::vector<Ref<Picture>>& to) const {
    const auto names = StringExtensions::SplitToList(serialized, separator);
    // All places are made before the first load, because downloads keep references to them.
    // Growing the list afterwards would leave those dangling.
    to.resize(names.size());
    for (size_t i = 0; i < names.size(); ++i) LoadSprite(names[i], folder, to[i]);
  }

  std::shared_ptr<VisualMissionConfig> story;
};

std::shared_ptr<const VisualMissionConfig> VisualMissionConfig::Load(
    const messages::MissionAvailable& push) {
  const auto& look = push.visualconfig();
  // The type is used as an index into storyFolders, so a number outside the five known kinds has
  // to be turned away first.
  const bool isKnown = look.type() >= 0 && look.type() < static_cast<int>(std::size(storyFolders));
  if (look.graphicelementsnames().empty() || !isKnown) {
    LogWarning("Received config without visual elements");
    return nullptr;
  }

  const auto story = std::make_shared<VisualMissionConfig>();
  const Loader loader{story};
  // Kept whole for IsOf, which compares it with a later push.
  story->source = look.SerializeAsString();
  story->type = static_cast<VisualMissionType>(look.type());
  loader.LoadSprites(look.graphicelementsnames(), storyFolders[look.type()], story->visualElements);
  loader.LoadSprites(look.progressicons(), rewards, story->progressIcons);
  // Noted here because a null icon alone can't tell "none was named" from "not yet arrived".
  story->hasFinalProgressIcon = !look.mainprogressicon().empty();

  const std::pair<std::string, Ref<Picture>*> pictures[] = {
      {look.mainprogressicon(), &story->finalProgressIcon},
      {look.leftupperpinicon(), &story->leftUpperBadgeIcon},
      {look.rightupperpinicon(), &story->rightUpperBadgeIcon},
      {look.ribbonshape(), &story->ribbonShape},
      {look.ribbonshape() + "Frame", &story->ribbonFrameShape},
      {look.rewardicon(), &story->rewardIcon},
  };
  // One shape name brings two pictures: "ribbon" also asks for "ribbonFrame".
  for (const auto& [name, to] : pictures) loader.LoadSprite(name, rewards, *to);
  loader.LoadSprite(look.background(), backgrounds, story->background);
  story->ribbonColor = FromHex(look.hexribboncolor());
  story->ribbonFrameColor = FromHex(look.hexribbonframecolor());

  const std::pair<std::string, std::string*> texts[] = {
      {look.title(), &story->titleText},
      {look.leftpinuppertext(), &story->leftUpperBadgeText},
      {look.leftpinlowertext(), &story->leftLowerBadgeText},
      {look.rightpinuppertext(), &story->rightUpperBadgeText},
      {look.rightpinlowertext(), &story->rightLowerBadgeText},
  };
  for (const auto& [key, to] : texts) *to = Translate(key, key);
  story->visualElementsTexts = GetTexts(look.additionaltexts1());
  story->topTexts = GetTexts(look.additionaluppertext());
  story->bottomTexts = GetTexts(look.additionallowertext());
  story->leftTexts = GetTexts(look.additionallefttext());
  story->rightTexts = GetTexts(look.additionalrighttext());
  return story;
}

bool VisualMissionConfig::IsOf(const messages::MissionAvailable& push) const {
  // Compares the complete look, so a single changed text or color already makes it another story.
  return source == push.visualconfig().SerializeAsString();
}

bool VisualMissionConfig::BundlesDownloaded() const {
  const auto isThere = [](const Ref<Picture>& picture) { return bool(picture); };
  // Background, badges and reward icon aren't waited for. An empty list of progress icons passes,
  // and the final icon is needed only if the server named one. With three of four story pictures
  // there, the answer is still no.
  return std::ranges::all_of(visualElements, isThere) &&
         std::ranges::all_of(progressIcons, isThere) && ribbonShape && ribbonFrameShape &&
         (finalProgressIcon || !hasFinalProgressIcon);
}
