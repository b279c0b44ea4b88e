#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Math.h"
#include "engine/TypeName.h"
#include "game/GameState.h"
#include "levels/deal/Card.h"

class LayeredBoardObject;
class LevelFields;
class LevelProblems;
class LevelSetup;

// Files hold the numbers of these.
enum class LevelElementState { Hidden, Revealed, NotSpawnedYet };
enum class BlanketColors { Pink, Green, Blue, Orange };

// One thing that the designer of a level has placed. Its fields are those of the file, see
// docs/levels.md. Elements refer to each other by id; the pointers beside the ids are found by
// AssignNodesFromIds and belong to the same level.
class LevelElement {
 public:
  using List = std::vector<std::unique_ptr<LevelElement>>;

  virtual ~LevelElement() = default;
  virtual std::string ClassName() const { return TypeName<LevelElement>(); }
  virtual std::unique_ptr<LevelElement> Copy() const;

  virtual void ForFields(LevelFields& fields);  // those of the file, in its order
  virtual void RefreshIDs();                    // from the pointers
  virtual void AssignNodesFromIds(const List& levelNodes);
  virtual void SetElementState();

  virtual std::string ItemName() const { return ""; }          // of the asset that is its kind
  virtual void FindProblems(LevelProblems& problems) const {}  // what would break a game

  void SetId(int newId);
  Quat ConvertRotation() const { return FromEuler(rotationEuler); }

  std::string name;       // for people: its class and id
  Vec3 position{0};       // a smaller z lies on top
  Vec3 rotationEuler{0};  // degrees
  Vec3 scale{0};          // counts for blankets alone
  int id = 0;             // its place in the level's list
  LevelElementState state = LevelElementState::Revealed;
  std::string type;                               // its class
  std::vector<int> nodesAboveIds, nodesBelowIds;  // its direct neighbours in the stack
  std::vector<LevelElement*> nodesAbove, nodesBelow;
};

// What each kind below answers for itself.
template <class Kind, class Base>
class LevelElementKind : public Base {
 public:
  std::string ClassName() const override { return TypeName<Kind>(); }
  std::unique_ptr<LevelElement> Copy() const override {
    return std::make_unique<Kind>(static_cast<const Kind&>(*this));
  }
};

// A card of the board, or of the talon.
class CardElement : public LevelElementKind<CardElement, LevelElement> {
 public:
  void ForFields(LevelFields& fields) override;
  std::string ItemName() const override { return card; }
  void FindProblems(LevelProblems& problems) const override;
  bool isColorForced() const { return forcedSuit != CardColor::None; }

  // How many cards more (or fewer) than one it is, for the deal's plan.
  virtual float GetBoardValueForDynamicSystemOnStart(const LevelSetup&) const { return 0; }

  CardColor color = CardColor::Hearts;  // None: the deal chooses it, like the value
  CardValue value = CardValue::Ace;
  CardColor forcedSuit = CardColor::None;
  CardSpawnPosition spawnPosition = CardSpawnPosition::Up;
  std::string card;  // its kind, by the asset's name: "Card Normal"
  bool isCardSet = false;
  bool isUnderVine = false;
  int amount = 0;  // of the cards that an extra card brings
  bool isRevealedAtStart = false;
  bool isCardSetManually = false;
  bool isBlocked = false;
  int layer = 0;
  int blanketIndex = -1;  // of the blanket that it lies on, among the level's blankets
};

class TalonCardElement : public LevelElementKind<TalonCardElement, CardElement> {};
class WindCardElement : public LevelElementKind<WindCardElement, CardElement> {};

class WildCardElement : public LevelElementKind<WildCardElement, CardElement> {
 public:
  float GetBoardValueForDynamicSystemOnStart(const LevelSetup&) const override;
};

class SCCardElement : public LevelElementKind<SCCardElement, CardElement> {
 public:
  float GetBoardValueForDynamicSystemOnStart(const LevelSetup&) const override { return -1; }
};

class ExtraCardElement : public LevelElementKind<ExtraCardElement, CardElement> {
 public:
  float GetBoardValueForDynamicSystemOnStart(const LevelSetup& setup) const override;

  // How deep a card lies: each covered card on the way up counts, once for each way to it.
  static int GetCardDepth(const LevelElement& card, const LevelSetup& setup, int depth);
};

class ChangingCardElement : public LevelElementKind<ChangingCardElement, CardElement> {
 public:
  void ForFields(LevelFields& fields) override;

  NormalCardVariationType normalCardVariationType = NormalCardVariationType::None;
};

// A card that lets others grow onto the board.
class WeedElement : public LevelElementKind<WeedElement, CardElement> {
 public:
  void ForFields(LevelFields& fields) override;
  void FindProblems(LevelProblems& problems) const override;
  void RefreshIDs() override;
  void AssignNodesFromIds(const List& levelNodes) override;
  void SetElementState() override;
  float GetBoardValueForDynamicSystemOnStart(const LevelSetup&) const override { return 1.5f; }

  std::vector<int> weededCardIds;
  std::vector<CardElement*> weededCards;
};

class BlanketElement : public LevelElementKind<BlanketElement, LevelElement> {
 public:
  void ForFields(LevelFields& fields) override;
  void FindProblems(LevelProblems& problems) const override;
  void RefreshIDs() override;
  void AssignNodesFromIds(const List& levelNodes) override;
  std::string ItemName() const override { return blanketName; }

  int layer = 0;  // not in the file
  BlanketColors blanketColor = BlanketColors::Pink;
  std::string blanketName;  // its asset
  std::vector<int> cardsOnBlanketIDs;
  std::vector<CardElement*> cardsOnBlanket;
};

// Holds cards until its symbols have been played.
class BlockerElement : public LevelElementKind<BlockerElement, LevelElement> {
 public:
  void ForFields(LevelFields& fields) override;
  void FindProblems(LevelProblems& problems) const override;
  void RefreshIDs() override;
  void AssignNodesFromIds(const List& levelNodes) override;
  std::string ItemName() const override { return blocker; }

  std::vector<Card> cards;  // its symbols
  std::vector<int> blockedElementsIDs;
  std::vector<CardElement*> blockedElements;
  std::string blocker;  // its asset
};

// Opens after a streak and brings the cards that it holds inside.
class ClamCrackerElement : public LevelElementKind<ClamCrackerElement, LevelElement> {
 public:
  void ForFields(LevelFields& fields) override;
  void FindProblems(LevelProblems& problems) const override;
  void RefreshIDs() override;
  void AssignNodesFromIds(const List& levelNodes) override;
  std::string ItemName() const override { return blocker; }

  int layer = 0;
  int requiredStreak = 0;
  std::vector<int> cardsInsideIds;
  std::vector<CardElement*> cardsInside;
  std::vector<CardElement*> blockedElements;  // those that name the clam among what lies on them
  std::string blocker;                        // its asset
};

// Ties two cards together.
class RopeElement : public LevelElementKind<RopeElement, LevelElement> {
 public:
  void ForFields(LevelFields& fields) override;
  void FindProblems(LevelProblems& problems) const override;
  void RefreshIDs() override;
  void AssignNodesFromIds(const List& levelNodes) override;
  std::string ItemName() const override { return name; }

  std::string name = "Rope Item";  // its asset
  int firstCardId = 0, secondCardId = 0;
  CardElement *firstElement = nullptr, *secondElement = nullptr;
  std::string colorHex = "#ff0000";
};

// Collects a sentence for each thing that would break a game of the level.
class LevelProblems {
 public:
  explicit LevelProblems(const LevelSetup& level) : level(level) {}
  void Report(const LevelElement& element, const std::string& what);
  void NeedCards(const LevelElement& element, const std::vector<int>& ids);  // the level has them

  const LevelSetup& level;
  std::vector<std::string> sentences;
};

// A level as its file describes it. An element's id is its place in the list, from 0.
class LevelSetup {
 public:
  LevelSetup() = default;
  LevelSetup(const LevelSetup& other);  // with elements of its own
  LevelSetup(LevelSetup&&) = default;
  LevelSetup& operator=(LevelSetup&&) = default;

  // Throws a sentence that names `where`, element and field when the text is no level.
  static LevelSetup FromJson(std::string_view text, const std::string& where);
  std::string ToJson();

  // A sentence each: ids without elements, cards that cover each other, blockers without symbols.
  std::vector<std::string> FindProblems() const;

  void AddNewNode(std::unique_ptr<LevelElement> node);           // while a level is made
  void AddNewNodeAtRuntime(std::unique_ptr<LevelElement> node);  // leaves what refers to others
  void AssignNodesIds();
  void AssignNodesFromIds();
  void SetElementStates();

  LevelElement* GetElementFromId(int id) const;  // null when there is none

  // In the order of the file. Cards of the talon are no CardElement here: ask for TalonCardElement.
  template <class T>
  std::vector<T*> GetElementOfType() const;
  std::vector<CardElement*> GetSpawnedCards() const;  // those that lie on the board at the start

  template <class T>
  void RemoveRandomNodeOfType() {  // there must be one; the others keep their ids
    const std::vector<T*> nodes = GetElementOfType<T>();
    RemoveRandom({nodes.begin(), nodes.end()});
  }

  LevelElement::List levelNodes;
  bool boardGenerated = false;
  bool continousSet = false;  // random faces come from the deck's first cards, as many as needed
  CardValue lowestValue = CardValue::Two;  // of the deck
  CardValue highestValue = CardValue::Ace;

 private:
  void ForOwnFields(LevelFields& fields);
  void RemoveRandom(const std::vector<LevelElement*>& nodes);
};

template <class T>
std::vector<T*> LevelSetup::GetElementOfType() const {
  std::vector<T*> found;
  for (const auto& node : levelNodes) {
    if constexpr (!std::is_same_v<T, TalonCardElement>) {
      if (dynamic_cast<TalonCardElement*>(node.get())) continue;
    }
    if (T* element = dynamic_cast<T*>(node.get())) found.push_back(element);
  }
  return found;
}
