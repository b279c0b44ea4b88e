/*
 * Lets tests play whole levels that are written as a few words of text. ReadLevel turns the words
 * into a level, ContentOf puts it in the place of all levels, and the constructor sets the
 * player's progress and boosters before it starts the game. After that, the methods for the player
 * tap the screen through TestFinger, while the questions read the state of the running level. Time
 * passes only in steps of the app, so whatever takes a while has to be waited for.
 */
#include "game/Game.h"

#include <algorithm>
#include <iterator>
#include <regex>
#include <sstream>

#include "engine/Button.h"
#include "engine/TestFinger.h"
#include "game/BoardCard.h"
#include "game/LoadLevelState.h"
#include "game/MinigameManager.h"
#include "game/MinigameResultController.h"
#include "game/MinigameSequencer.h"
#include "game/MinigameUndoController.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "game/UndoButton.h"
#include "levels/LevelSetup.h"
#include "mechanics/BoosterManager.h"

namespace {

const std::string levelName = "test_noCheater_sc_blanky";  // the deal leaves its faces alone

// The order must be that of CardValue, as positions in this table are cast to the enum and back.
// The same holds for suits and CardColor.
constexpr const char* values[] = {"A", "K", "Q", "J", "10", "9", "8", "7", "6", "5", "4", "3", "2"};
const std::string suits = "HDCS";

std::string FaceOf(const Card& card) {
  return values[static_cast<int>(card.value)] + suits.substr(static_cast<int>(card.color), 1);
}

std::string FacesOf(const std::vector<Ref<BoardCard>>& cards) {
  std::string faces;
  for (const Ref<BoardCard>& card : cards) {
    faces += (faces.empty() ? "" : " ") + FaceOf(card->cardValues);
  }
  return faces;
}

Card ReadFace(const std::string& face) {
  // The last character is the suit and the rest the value, so "10C" gives value 4 and suit 2.
  const auto value = std::ranges::find(values, face.substr(0, face.size() - 1));
  const size_t suit = suits.find(face.back());
  if (value == std::end(values) || suit == std::string::npos)
    throw std::runtime_error("There is no card " + face);
  return {static_cast<CardColor>(suit), static_cast<CardValue>(value - std::begin(values)), ""};
}

template <class Kind>
std::unique_ptr<Kind> NewCard(
    const std::string& face, Vec3 position = Vec3(0), const std::string& kind = "Card Normal") {
  auto card = std::make_unique<Kind>();
  card->card = kind;
  // Without a face, as for wild cards, value and color stay as the element was constructed.
  if (!face.empty()) card->value = ReadFace(face).value;
  if (!face.empty()) card->color = ReadFace(face).color;
  card->isCardSet = true;
  card->position = position;
  card->scale = Vec3(1);
  return card;
}

std::unique_ptr<CardElement> ReadCard(const std::string& word, Vec3 place) {
  // The whole words are compared first, because ReadFace would throw on "wild" or "coins".
  if (word == "wild") return NewCard<WildCardElement>("", place, "Card Wild");
  if (word == "coins") return NewCard<SCCardElement>("", place, "Card SC");
  if (word.starts_with('+')) {
    auto card = NewCard<ExtraCardElement>("", place, "Card Extra");
    // stoi accepts the plus sign, so "+5" gives 5.
    card->amount = std::stoi(word);
    return card;
  }
  const auto changing = [&](NormalCardVariationType how) {
    auto card = NewCard<ChangingCardElement>(word.substr(1), place, "Card Changing");
    card->normalCardVariationType = how;
    return card;
  };
  // A sign before the face chooses the kind of card: "?7H" is a morphing seven of hearts, "~7H" an
  // ordinary one under a vine. The sign is cut off before the face is read.
  switch (word[0]) {
    case '?': return changing(NormalCardVariationType::Morphing);
    case '^': return changing(NormalCardVariationType::ChangingCharger);
    case '%': return NewCard<WeedElement>(word.substr(1), place, "Card Weed");
    case '~': {
      auto card = NewCard<CardElement>(word.substr(1), place);
      card->isUnderVine = true;
      return card;
    }
    default: return NewCard<CardElement>(word, place);
  }
}

// A line of LevelText::pieces.
class PieceReader {
 public:
  // All the work happens here: the first word names the piece, and each branch takes the others in
  // the order they are written. Cards named must already be in the level, or FindCard throws.
  PieceReader(LevelSetup& level, const std::string& line) : level(level), words(line) {
    std::string kind;
    words >> kind;
    if (kind == "rope") {
      auto rope = std::make_unique<RopeElement>();
      rope->firstElement = NextCard();
      rope->secondElement = NextCard();
      level.AddNewNode(std::move(rope));
    } else if (kind == "blanket") {
      CardElement* onIt = NextCard();
      // Counted before the blanket itself is added, so the first blanket gets index 0.
      onIt->blanketIndex = static_cast<int>(level.GetElementOfType<BlanketElement>().size());
      Cover<BlanketElement>("Blanket", &BlanketElement::blanketName, 0.05f, onIt)->scale = {
          0.35f, 0.5f, 1};
    } else if (kind == "weed") {
      // The cast is to a reference, so naming a card that isn't a weed throws instead of giving
      // null.
      auto& weed = dynamic_cast<WeedElement&>(*NextCard());
      weed.weededCards = Later();
    } else if (kind == "clam") {
      CardElement* held = FindCard(Next());
      auto* clam = Cover<ClamCrackerElement>("Clam", &ClamCrackerElement::blocker, -0.2f, held);
      // The streak must be read before Later, which takes all the words that are left: "clam 7H 3
      // KS QD" holds 7H, needs a streak of 3 and has two cards inside.
      clam->requiredStreak = std::stoi(Next());
      clam->cardsInside = Later();
      held->nodesAbove.push_back(clam);
    } else {
      CardElement* held = FindCard(Next());
      // Every kind not named above comes here, and all but a cookie are laid as a butterfly.
      const bool isCookie = kind == "cookie";
      auto* blocker = Cover<BlockerElement>(
          isCookie ? "Cookie" : "Butterfly", &BlockerElement::blocker, -0.2f, held);
      for (std::string wanted; words >> wanted;) {
        // A cookie asks for values and a butterfly for suits. ReadFace wants a whole face, so the
        // missing half is filled in and then dropped: "10" is read as "10H", "S" as "AS".
        blocker->cards.push_back(isCookie
                                     ? Card{CardColor::None, ReadFace(wanted + "H").value, ""}
                                     : Card{ReadFace("A" + wanted).color, CardValue::None, ""});
      }
      blocker->blockedElements = {held};
    }
    // The nodes that this piece added need ids, too.
    level.AssignNodesIds();
  }

 private:
  std::string Next() {
    std::string word;
    if (!(words >> word)) throw std::runtime_error("A piece lacks a word");
    return word;
  }

  CardElement* FindCard(const std::string& face) {
    // If a face occurs twice, the first card found gets the piece.
    for (CardElement* card : level.GetElementOfType<CardElement>()) {
      if (card->value == ReadFace(face).value && card->color == ReadFace(face).color) return card;
    }
    throw std::runtime_error("There is no " + face + " to lay a piece on");
  }
  CardElement* NextCard() { return FindCard(Next()); }

  // Above a card, or with a positive height below it.
  template <class Kind>
  Kind* Cover(const char* item, std::string Kind::*name, float height, CardElement* card) {
    auto piece = std::make_unique<Kind>();
    // The plain pointer stays good after the move below, as moving a unique_ptr leaves the object
    // where it is; the level owns it from then on.
    Kind* laid = piece.get();
    // The kinds keep this name in different members, which is why the caller passes a pointer to
    // the member.
    laid->*name = item;
    laid->scale = Vec3(1);
    laid->position = card->position + Vec3(0, 0, height);
    level.AddNewNode(std::move(piece));
    return laid;
  }

  // Cards that come later, side by side below all others.
  std::vector<CardElement*> Later() {
    std::vector<CardElement*> cards;
    for (std::string word; words >> word;) {
      // The place follows from the number of cards so far: the third lies at -6 + 3.2 = -2.8.
      auto card = ReadCard(word, Vec3(-6 + 1.6f * static_cast<float>(cards.size()), -1.5f, 0));
      // Keeps the card off the board at the start, though it is already a node of the level.
      card->state = LevelElementState::NotSpawnedYet;
      cards.push_back(card.get());
      level.AddNewNode(std::move(card));
    }
    return cards;
  }

  LevelSetup& level;
  std::istringstream words;
};

LevelSetup ReadLevel(const LevelText& text) {
  LevelSetup level;
  Vec3 place(-6, 1, 0);
  std::istringstream board(text.board), talon(text.talon);
  for (std::string word; board >> word;) {
    if (word == "under") {
      // The card before the word lies under the one after it; a smaller z is nearer to the viewer.
      // "7H under 8S and 9D, KC" puts 7H at -6, 1, then 8S at -5.8, 0.7, 9D beside it at -4.9,
      // 0.7, and KC at -3.3, 1 in a new stack.
      place += Vec3(0.2f, -0.3f, -0.1f);
      continue;
    }
    if (word == "and") {
      place.x += 0.9f;
      continue;
    }
    const bool endsStack = word.ends_with(',');
    // The comma is glued to the word and must go before the face is read.
    if (endsStack) word.pop_back();
    level.AddNewNode(ReadCard(word, place));
    if (endsStack) place = Vec3(place.x + 1.6f, 1, 0);
  }
  // Pieces come after the whole board, because they look up their cards by face.
  for (const std::string& piece : text.pieces) PieceReader(level, piece);

  std::vector<std::string> faces{std::istream_iterator<std::string>(talon), {}};
  std::ranges::reverse(faces);  // a file begins with the card that is drawn first
  for (const std::string& face : faces) level.AddNewNode(NewCard<TalonCardElement>(face));
  level.AssignNodesIds();
  level.boardGenerated = true;
  return level;
}

}  // namespace

std::string LevelFile(const LevelText& level) { return ReadLevel(level).ToJson(); }

// All levels of the game are this one, for the server, too.
static Garden::Texts ContentOf(const LevelText& level) {
  const std::string order = *Folder(PROJECT_FOLDER "/content").Read("model/levelsInfo.json");
  // The first group keeps the key and the opening quote, and only the name up to the closing quote
  // is replaced. The name must not begin with a digit, which could be read as part of "$1".
  const std::regex names(R"re(("level\.order\.number\.\d+": ")[^"]*)re");
  return {{"levels/" + levelName + ".json", LevelFile(level)},
      {"model/levelsInfo.json", std::regex_replace(order, names, "$1" + levelName)}};
}

Game::Game(const LevelText& level) : Garden(ContentOf(level)) {
  // Progress has to be set before Start, which plays the level after the last one won.
  WinLevels(level.progress);
  OwnBoosters("UNDO", level.undos);
  TakePresents(server);
  EndOffers(server);
  Start();
}

Game& Game::Start() {
  // Cleared first, or the wait below could end at once on what an earlier level left behind.
  manager().levelGenerated = false;
  LoadLevelState::Play(levelName, manager().levelProgress + 1);
  return WaitUntil(
      [this] { return manager().levelGenerated && manager().state() == GameState::Playing; });
}

// ---- What a player does

Game& Game::Tap(const std::string& face) {
  TestFinger{app}.Tap(Card(face).Owner());
  return *this;
}

Game& Game::Draw() {
  TestFinger{app}.Tap(manager().talon()->PeekAtTopCard()->Owner());
  return *this;
}

Game& Game::Undo() {
  // The undo button may be locked for a while after a move, and a tap in that time would be lost.
  WaitUntil([this] { return CanUndo(); });
  return Press("Undo");
}

Game& Game::Press(const std::string& button) {
  SceneObject* widget = FindObject(button);
  if (!widget) throw std::runtime_error("There is no " + button + " to be seen");
  TestFinger{app}.Tap(*widget);
  return *this;
}

Game& Game::Wait(double seconds) {
  app.Play(seconds);
  return *this;
}

Game& Game::WaitUntil(const std::function<bool()>& condition) {
  // The condition is asked before the first step, so one that already holds costs no frame. The
  // limit of 60 seconds is on the app's clock, not real time.
  for (const double end = app.now + 60; !condition(); app.Step(1 / 60.0)) {
    if (app.now > end) throw std::runtime_error("What was waited for doesn't happen");
  }
  return *this;
}

// ---- What he sees

bool Game::IsFaceDown(const std::string& face) {
  return Card(face).currentState == CardState::OnBoardHidden;
}

bool Game::IsOpen(const std::string& face) {
  // Throws when no such card is on the board, so a mistyped face doesn't pass for a closed card.
  const BoardCard& card = Card(face);
  return card.currentState == CardState::OnBoardRevealed && !card.isBlocked;
}

bool Game::CanUndo() {
  const Ref button = FindInWorld<UndoButton>();  // null when the level is over
  // The button is tested for null first, then whether it can be pressed, and last whether the
  // level has a card to take back.
  return button && button->Get<Button>().interactable &&
         manager().minigameUndoController().CheckIfCanUndoCard();
}

std::string Game::Pile() { return FacesOf(manager().pile()->pilledCards); }
std::string Game::Talon() { return FacesOf(manager().talon()->talonCards); }
std::string Game::Moves() { return manager().sequencer->GetMinigameMovesSequence(); }
int Game::CardCoins() { return manager().minigameResultController().cardScoreSum; }

BoardCard& Game::Card(const std::string& face) {
  for (const Ref<BoardCard>& card : manager().boardCards) {
    // The first card with the face wins, so a level whose faces are all different leaves no doubt
    // which one is meant.
    if (FaceOf(card->cardValues) == face) return *card;
  }
  throw std::runtime_error("There is no " + face + " on the board");
}

MinigameManager& Game::manager() { return TheLevel(); }
