/*
 * Keeps the item of the running competition and lets copies of it turn up beneath cards during a
 * level. The server's item list and the start of the league may arrive in either order; whichever
 * comes second creates the item, which is ready once its picture is there. For a level, SetData
 * draws a number, SetItemsNumber fits it to the dealt cards, and OnBoardCardTaken decides at each
 * uncovered place whether one appears. The count goes to the network when the level is won.
 */
#include "mechanics/SpecialItemsManager.h"

#include <SDL_keycode.h>
#include <fmt/format.h>

#include <algorithm>
#include <numeric>

#include "engine/App.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "engine/Random.h"
#include "engine/Sprite.h"
#include "framework/DeveloperModeBehaviour.h"
#include "framework/GameEvent.h"
#include "game/BoardCard.h"
#include "game/MinigameCardController.h"
#include "game/MinigameManager.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "model/AssetBundleModule.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "net/downloads/CDNDownloader.h"
#include "player/CurrencyManager.h"
#include "player/Purse.h"
#include "player/SolitaireEventsSender.h"
#include "presentation/TweeningManager.h"
#include "protocol/Messages.h"

DESCRIBE(SpecialItem, spriteRenderer)
DESCRIBE(SpecialItemsManager, itemAvaliableEvent, itemCollectedEvent, specialItemTemplate,
    waitTimeAfterSpawn, OnBoardCardTaken, OnGameWon, OnLeagueFinished)

void SpecialItem::SetSprite(Ref<Picture> sprite) { spriteRenderer->picture = sprite; }

void SpecialItemsManager::Init() {
  NetworkManager::Hear<messages::ItemsAvailable>(Do(&SpecialItemsManager::OnItemsAvaliable));
}

// ---- A competition

void SpecialItemsManager::OnItemsAvaliable(const messages::ItemsAvailable& items) {
  // An empty list is refused like one with several items, and an earlier list or item stays as it
  // was.
  if (items.items_size() != 1) {
    return LogError(
        fmt::format("There are {} special items avaliable at the same time. In result "
                    "special items will be disabled",
            items.items_size()));
  }
  itemsList = std::make_shared<const messages::ItemsAvailable>(items);
  // Without a league yet, the list stays in itemsList until OnLeagueAvaliable picks it up.
  if (std::exchange(isLeagueReady, false)) CreateSpecialItems();
}

void SpecialItemsManager::OnLeagueAvaliable() {
  if (itemsList) {
    CreateSpecialItems();
  } else if (IsItemReady()) {
    itemAvaliableEvent->Raise();  // it is announced anew, about the same item
  } else {
    isLeagueReady = true;
  }
}

void SpecialItemsManager::CreateSpecialItems() {
  // Has to be a copy: the exchange empties itemsList, and the message it gave out may die at the
  // end of this statement.
  const messages::Item news = std::exchange(itemsList, nullptr)->items(0);
  Log(fmt::format("Special Item Avaliable. Name: {}, Icon: {}, Count {}", news.itemname(),
      news.icon(), news.count()));
  // Replaces the previous item at once. Without a picture IsItemReady is false, so nothing hides
  // in a level until OnSpriteLoaded has run.
  item = {nullptr, news.itemname()};
  if (news.icon().empty()) return LogError("There is no sprite for current special item");

  const std::string picture = "events/" + news.icon();
  if (Picture::Exists(picture)) return OnSpriteLoaded(&App::State<Content>().Get<Picture>(picture));
  CDNDownloader::DownloadSprite(news.icon(), "Minigame/SpecialItems/",
      ModelManager::GetModule<AssetBundleModule>()->GetSpecialItemsVersion(),
      [self = Ref(this), id = news.itemname()](std::unique_ptr<Picture> fetched) {
        if (!self || self->GetSpecialItemId() != id) return;  // another one has come meanwhile
        // This member owns the fetched picture, while the item merely refers to it, so it must
        // live as long as the item shows it.
        self->downloaded = std::move(fetched);
        self->OnSpriteLoaded(self->downloaded.get());
      });
}

void SpecialItemsManager::OnSpriteLoaded(Ref<Picture> sprite) {
  item->sprite = sprite;
  itemAvaliableEvent->Raise();
}

void SpecialItemsManager::OnLeagueFinished() { item.reset(); }

// ---- A level

bool SpecialItemsManager::ShouldItemPurseBeEnabled() const {
  return IsItemReady() && !Get<SpecialMechanicsManager>()->HasMechanic(GameMechanic::ScCard);
}

void SpecialItemsManager::SetData(const std::vector<int>& weights) {
  // Drawn before the cards are known; SetItemsNumber may still lower it.
  startingItemsNumber = GetItemsNumber(weights);
}

int SpecialItemsManager::GetItemsNumber(const std::vector<int>& weights) const {
  const int sum = std::accumulate(weights.begin(), weights.end(), 0);
  if (sum <= 0) return 0;
  int drawn = App::State<Random>().Below(sum);
  // Subtracts the weights in turn until the draw falls below zero; the index is the number of
  // items. With weights 5, 3, 2 a draw of 6 becomes 1, then -2, and gives one item. A weight of 0
  // is never chosen.
  const auto number =
      std::ranges::find_if(weights, [&drawn](int weight) { return (drawn -= weight) < 0; });
  return static_cast<int>(number - weights.begin());
}

static int CountBottomCards() {
  return static_cast<int>(TheLevel().minigameCardController().GetBottomCards().size());
}

void SpecialItemsManager::SetItemsNumber() {
  // Reset even without an item, so that the count of the last level doesn't linger.
  collectedItems = 0;
  if (!IsItemReady()) return;
  bottomCardsNumber = CountBottomCards();
  if (!ShouldItemPurseBeEnabled()) startingItemsNumber = 0;
  // Each item needs a bottom card of its own, so 3 drawn items over 2 such cards become 2.
  startingItemsNumber = std::min(startingItemsNumber, bottomCardsNumber);
  currentItemsNumber = startingItemsNumber;
  Log(fmt::format("There will be {} special items on this level", startingItemsNumber));
}

// The fewer places are left, the likelier is each of them: none stays hidden.
void SpecialItemsManager::OnBoardCardTaken() {
  if (!IsItemReady()) return;
  const BoardCard& card = *TheLevel().lastBoardCard;
  if (card.belowCards.empty()) {
    // Uses the count from the previous call, or from the deal. With 4 cards counted and 2 items
    // hidden, the draw is one of 0, 1, 2 and two of these bring an item; with 3 counted, both
    // draws do. At least 1 keeps the range valid.
    const int places = std::max(bottomCardsNumber - 1, 1);
    if (App::State<Random>().Below(places) < currentItemsNumber) SpawnSpecialItem(card);
  }
  // Counted anew last, because taking a card may have made others into bottom cards.
  bottomCardsNumber = CountBottomCards();
}

void SpecialItemsManager::SpawnSpecialItem(const BoardCard& card) {
  --currentItemsNumber;
  // Counted now and not when it reaches the purse, so a win during the flight still includes it.
  ++collectedItems;
  SceneObject& found = specialItemTemplate->Instantiate();
  found.SetWorldPosition(card.targetPosition);
  found.Get<SpecialItem>().SetSprite(item->sprite);
  FlyToPurseCO(found);

  Log("Special item " + item->id + " was spawned");
  ReportItem(item->id);
  itemCollectedEvent->Raise();
}

void SpecialItemsManager::ReportItem(const std::string& id) const {
  const int coins = Get<CurrencyManager>()->coinsAmount;
  Get<SolitaireEventsSender>()->SendItemPickedUpStat(id, coins, 0);
}

// Developers needn't wait for a competition to see how an item is reported.
void SpecialItemsManager::Update() {
  if (!App::State<Input>().WasPressed(SDLK_b)) return;
  // Sends the report alone; neither the counts nor the purse change.
  if (DeveloperModeBehaviour::get()->isDeveloper) ReportItem("ITEM_FLOWER_1");
}

Routine SpecialItemsManager::FlyToPurseCO(Ref<SceneObject> found) {
  co_await Seconds(waitTimeAfterSpawn);
  if (!found) co_return;  // the level has been left
  Get<TweeningManager>()->MoveSpecialItemToPurse(*found, Action(*found, [found] {
    // A level may have no purse by now; the flying object is destroyed all the same.
    if (const Ref<Purse> purse = TheLevel().purse()) purse->AddItems(1);
    found->Destroy();
  }));
}

void SpecialItemsManager::OnGameWon() {
  // Asks for an item, not for its picture, so the count sent may be 0.
  if (!item) return;
  Get<NetworkManager>()->AddSpecialItem(collectedItems, item->id);
  Log(fmt::format("Special item {} with count {} was added", item->id, collectedItems));
}
