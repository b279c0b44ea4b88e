#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "framework/Manager.h"
#include "protocol/MessageTypes.h"

class BoardCard;
class GameEvent;
class Picture;
class Sprite;
class Template;

// Something small that hid beneath a card.
class SpecialItem : public Component {
  COMPONENT(SpecialItem, Component)

 public:
  void SetSprite(Ref<Picture> sprite);

 private:
  Ref<Sprite> spriteRenderer;
};

// There are competitions about something that hides beneath the cards. While one runs, the server
// says how many of it each level may have. Where a card lay that covered no other, one may come to
// light and fly into the purse; it is the player's when he wins the level.
class SpecialItemsManager : public Manager {
  COMPONENT(SpecialItemsManager, Manager)

 public:
  static constexpr const char* TOURNAMENT_ID = "specialItem";  // of these competitions

  struct SpecialItemData {
    Ref<Picture> sprite;  // missing until it has been fetched
    std::string id;
  };

  void Init() override;

  // ---- A competition. What it is about and that it has begun may be told in either order.
  void OnItemsAvaliable(const messages::ItemsAvailable& items);
  void OnLeagueAvaliable();
  void OnLeagueFinished();  // nothing hides any more

  // ---- A level
  void SetData(const std::vector<int>& weights);  // how often none, one, two … hide in a level
  void SetItemsNumber();                          // the cards are dealt
  void OnBoardCardTaken();
  void OnGameWon();

  bool IsItemReady() const { return item && item->sprite; }
  bool ShouldItemPurseBeEnabled() const;  // the level's purse counts them, and not coins
  Ref<Picture> GetSpecialItemSprite() const { return item ? item->sprite : nullptr; }
  std::string GetSpecialItemId() const { return item ? item->id : ""; }

  int collectedItems = 0;  // in this level

 private:
  void Update() override;
  void CreateSpecialItems();
  void OnSpriteLoaded(Ref<Picture> sprite);
  int GetItemsNumber(const std::vector<int>& weights) const;
  void SpawnSpecialItem(const BoardCard& card);
  void ReportItem(const std::string& id) const;
  Routine FlyToPurseCO(Ref<SceneObject> found);

  Ref<GameEvent> itemAvaliableEvent, itemCollectedEvent;
  Ref<Template> specialItemTemplate;
  float waitTimeAfterSpawn = 0;  // seconds

  std::shared_ptr<const messages::ItemsAvailable> itemsList;  // the latest; empty once it is used
  bool isLeagueReady = false;                                 // and waits for its items
  std::optional<SpecialItemData> item;
  std::unique_ptr<Picture> downloaded;  // its picture, if it didn't come with the game

  int startingItemsNumber = 0,
      currentItemsNumber = 0;  // of this level: all, and those still hidden
  int bottomCardsNumber = 0;
};
