/*
 * Keeps the elements of a level consistent: numbers them, turns the pointers between them into ids
 * and back, sets which ones start hidden, and lists what would break a game. Ids are what a copy
 * can rely on, and pointers are rebuilt from them. So RefreshIDs may run only while the pointers
 * are right, and AssignNodesFromIds has to run before anything that reads them, such as
 * SetElementStates. An id is meant to equal the element's place in levelNodes, which FindProblems
 * checks before it uses ids as indexes.
 */
#include "levels/LevelSetup.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "game/BoardItem.h"
#include "game/MinigameManager.h"
#include "levels/deal/LevelScenarioController.h"

namespace {

bool Contains(const std::vector<int>& ids, int id) {
  return std::ranges::find(ids, id) != ids.end();
}

// Those with one of these ids, in the order of the level.
template <class Kind>
std::vector<Kind*> WithIds(const LevelElement::List& levelNodes, const std::vector<int>& ids) {
  // Walking the level instead of the ids means that ids {7, 2, 2} give elements 2 and 7, once
  // each. Ids without an element, or with one of another kind, are dropped silently.
  std::vector<Kind*> found;
  if (ids.empty()) return found;
  for (const auto& node : levelNodes) {
    if (!Contains(ids, node->id)) continue;
    if (auto* element = dynamic_cast<Kind*>(node.get())) found.push_back(element);
  }
  return found;
}

template <class Kind>
std::vector<int> IdsOf(const std::vector<Kind*>& elements) {
  std::vector<int> ids;
  for (const Kind* element : elements) ids.push_back(element->id);
  return ids;
}

CardElement* CardWithId(const LevelElement::List& levelNodes, int id) {
  const auto cards = WithIds<CardElement>(levelNodes, {id});
  return cards.empty() ? nullptr : cards[0];
}

LevelScenarioController& Scenario() { return TheLevel().levelScenarioController(); }

}  // namespace

// ---- Elements

std::unique_ptr<LevelElement> LevelElement::Copy() const {
  return std::make_unique<LevelElement>(*this);
}

// Needs type to be set already, as the name is built from it: type "WeedElement" and id 3 give
// "WeedElement 3".
void LevelElement::SetId(int newId) {
  id = newId;
  name = type + " " + std::to_string(id);
}

// Overwrites the ids, so calling this before the pointers have been found would empty both lists.
void LevelElement::RefreshIDs() {
  nodesAboveIds = IdsOf(nodesAbove);
  nodesBelowIds = IdsOf(nodesBelow);
}

void LevelElement::AssignNodesFromIds(const List& levelNodes) {
  nodesAbove = WithIds<LevelElement>(levelNodes, nodesAboveIds);
  nodesBelow = WithIds<LevelElement>(levelNodes, nodesBelowIds);
}

void LevelElement::SetElementState() {
  // A weed may mark its cards before their own turn comes. Without this line they would be set
  // back to Revealed or Hidden.
  if (state == LevelElementState::NotSpawnedYet) return;
  state = nodesAbove.empty() ? LevelElementState::Revealed : LevelElementState::Hidden;
}

// A ratio of 2 gives -2, so the wild card counts as two cards fewer. A kind that isn't among the
// board items counts 0.
float WildCardElement::GetBoardValueForDynamicSystemOnStart(const LevelSetup&) const {
  const BoardItem* kind = TheLevel().FindBoardItem(card);
  return kind ? -static_cast<float>(Scenario().adhocConfig.GetTalonCardToBoardRatio(kind->id)) : 0;
}

// With an average streak of 4 and an amount of 3, brings is 13. At depth 0 the result is -13, at
// depth 3 it is -6.5: the deeper the card lies, the less it counts.
float ExtraCardElement::GetBoardValueForDynamicSystemOnStart(const LevelSetup& setup) const {
  const float depth = static_cast<float>(GetCardDepth(*this, setup, 0));
  const float brings = Scenario().GetAverageStreak() * static_cast<float>(amount) + 1;
  return -brings / (depth / 3 + 1);
}

int ExtraCardElement::GetCardDepth(const LevelElement& card, const LevelSetup& setup, int depth) {
  if (card.nodesAboveIds.empty()) return depth;

  ++depth;
  for (const int above : card.nodesAboveIds) {
    // The depth runs on from one neighbour to the next, so branches add up. For a card under A and
    // B, which both lie under C, the card makes it 1, A 2 and B 3; C, being uncovered, adds
    // nothing. Ids must exist and not form a loop, or this fails or never ends.
    depth = GetCardDepth(*setup.GetElementFromId(above), setup, depth);
  }
  return depth;
}

// The base call keeps the neighbours' ids current as well; the other overrides do the same for
// their own lists.
void WeedElement::RefreshIDs() {
  CardElement::RefreshIDs();
  weededCardIds = IdsOf(weededCards);
}

void WeedElement::AssignNodesFromIds(const List& levelNodes) {
  CardElement::AssignNodesFromIds(levelNodes);
  weededCards = WithIds<CardElement>(levelNodes, weededCardIds);
}

void WeedElement::SetElementState() {
  CardElement::SetElementState();
  // Overrides a state that the card may already have got in its own turn. Together with the check
  // in LevelElement::SetElementState, this makes the order of the elements in the level
  // irrelevant.
  for (CardElement* card : weededCards) card->state = LevelElementState::NotSpawnedYet;
}

void BlanketElement::RefreshIDs() {
  LevelElement::RefreshIDs();
  cardsOnBlanketIDs = IdsOf(cardsOnBlanket);
}

void BlanketElement::AssignNodesFromIds(const List& levelNodes) {
  LevelElement::AssignNodesFromIds(levelNodes);
  cardsOnBlanket = WithIds<CardElement>(levelNodes, cardsOnBlanketIDs);
}

void BlockerElement::RefreshIDs() {
  LevelElement::RefreshIDs();
  blockedElementsIDs = IdsOf(blockedElements);
}

void BlockerElement::AssignNodesFromIds(const List& levelNodes) {
  LevelElement::AssignNodesFromIds(levelNodes);
  blockedElements = WithIds<CardElement>(levelNodes, blockedElementsIDs);
}

// blockedElements has no ids of its own to refresh, since AssignNodesFromIds derives it from the
// cards.
void ClamCrackerElement::RefreshIDs() {
  LevelElement::RefreshIDs();
  cardsInsideIds = IdsOf(cardsInside);
}

void ClamCrackerElement::AssignNodesFromIds(const List& levelNodes) {
  LevelElement::AssignNodesFromIds(levelNodes);
  cardsInside = WithIds<CardElement>(levelNodes, cardsInsideIds);

  // The list is built with push_back, so it must be emptied first: a repeated call would double
  // it, and a copied clam still holds pointers into the other level.
  blockedElements.clear();
  for (const auto& node : levelNodes) {
    auto* card = dynamic_cast<CardElement*>(node.get());
    // Reads the card's ids, not its pointers, which may not have been found yet. Clam 4 blocks a
    // card whose nodesAboveIds are {2, 4}.
    if (card && Contains(card->nodesAboveIds, id)) blockedElements.push_back(card);
  }
  Log("Clam 1: " + std::to_string(blockedElements.size()));
}

void RopeElement::RefreshIDs() {
  LevelElement::RefreshIDs();
  // Since AddNewNode refreshes all ids, a rope must have both cards set before it is added;
  // otherwise this throws with the rope already in the list.
  if (!firstElement || !secondElement) throw std::logic_error("A rope needs two cards");
  firstCardId = firstElement->id;
  secondCardId = secondElement->id;
}

void RopeElement::AssignNodesFromIds(const List& levelNodes) {
  LevelElement::AssignNodesFromIds(levelNodes);
  // Stays null when the id belongs to no card, which FindProblems reports.
  firstElement = CardWithId(levelNodes, firstCardId);
  secondElement = CardWithId(levelNodes, secondCardId);
}

// ---- Levels

LevelSetup::LevelSetup(const LevelSetup& other)
    : boardGenerated(other.boardGenerated),
      continousSet(other.continousSet),
      lowestValue(other.lowestValue),
      highestValue(other.highestValue) {
  // The level's own fields are copied one by one in the list above, so a new field must be added
  // there or copies get its default.
  for (const auto& node : other.levelNodes) levelNodes.push_back(node->Copy());
  AssignNodesFromIds();  // the copies still point to the elements of the other level
}

// Ids are refreshed from pointers for the whole level, so the new node has to come with its
// pointers set, and those of the others must be current.
void LevelSetup::AddNewNode(std::unique_ptr<LevelElement> node) {
  node->type = node->ClassName();
  levelNodes.push_back(std::move(node));
  AssignNodesIds();
}

// The new node goes to the end, so elements whose ids match their places keep them, and ids that
// refer to them stay right without a refresh.
void LevelSetup::AddNewNodeAtRuntime(std::unique_ptr<LevelElement> node) {
  node->type = node->ClassName();
  levelNodes.push_back(std::move(node));
  for (size_t i = 0; i < levelNodes.size(); ++i) levelNodes[i]->SetId(static_cast<int>(i));
}

void LevelSetup::AssignNodesIds() {
  for (size_t i = 0; i < levelNodes.size(); ++i) levelNodes[i]->SetId(static_cast<int>(i));
  // A second loop, because RefreshIDs reads the ids of other elements; in a single loop it would
  // pick up old ids of those further down.
  for (const auto& node : levelNodes) node->RefreshIDs();
}

void LevelSetup::AssignNodesFromIds() {
  for (const auto& node : levelNodes) node->AssignNodesFromIds(levelNodes);
}

void LevelSetup::SetElementStates() {
  for (const auto& node : levelNodes) node->SetElementState();
}

LevelElement* LevelSetup::GetElementFromId(int id) const {
  // Searches by id instead of indexing, so it still works when a removal has left a gap in the
  // ids.
  const auto found = std::ranges::find(levelNodes, id, [](const auto& node) { return node->id; });
  return found == levelNodes.end() ? nullptr : found->get();
}

std::vector<CardElement*> LevelSetup::GetSpawnedCards() const {
  std::vector<CardElement*> cards = GetElementOfType<CardElement>();
  std::erase_if(cards,
      [](const CardElement* card) { return card->state == LevelElementState::NotSpawnedYet; });
  return cards;
}

// The nodes must not be empty. Until AssignNodesFromIds runs again, other elements may still point
// to the removed one; the call then drops it, as its id matches no node.
void LevelSetup::RemoveRandom(const std::vector<LevelElement*>& nodes) {
  const LevelElement* chosen = nodes.at(App::State<Random>().Below(static_cast<int>(nodes.size())));
  std::erase_if(levelNodes, [chosen](const auto& node) { return node.get() == chosen; });
}

// ---- Problems

namespace {

// Running marks the elements on the way being followed, so meeting one again means a loop. Done
// means that everything above has been followed to its end.
enum class Visit { Open, Running, Done };

// Follows what lies above an element. False when the way leads back to it.
bool EndsAbove(const LevelSetup& level, const LevelElement& element, std::vector<Visit>& visits) {
  // The reference stays valid through the recursion, as visits is never resized.
  Visit& visit = visits[element.id];
  if (visit != Visit::Open) return visit == Visit::Done;

  visit = Visit::Running;
  for (const int above : element.nodesAboveIds) {
    // Indexes with the id directly, which holds only after FindProblems has compared ids with
    // places and checked their range.
    if (!EndsAbove(level, *level.levelNodes[above], visits)) return false;
  }
  visit = Visit::Done;
  return true;
}

}  // namespace

void LevelProblems::Report(const LevelElement& element, const std::string& what) {
  sentences.push_back(element.ClassName() + " " + std::to_string(element.id) + " " + what);
}

// Reports one sentence for a list, however many of its ids fail. An id without an element and one
// of another kind count the same; cards of the talon pass.
void LevelProblems::NeedCards(const LevelElement& element, const std::vector<int>& ids) {
  const auto isCard = [this](int id) {
    return dynamic_cast<CardElement*>(level.GetElementFromId(id));
  };
  if (!std::ranges::all_of(ids, isCard)) Report(element, "names a card that isn't there");
}

void CardElement::FindProblems(LevelProblems& problems) const {
  const int blankets = static_cast<int>(problems.level.GetElementOfType<BlanketElement>().size());
  // -1 means no blanket: with two blankets, -1, 0 and 1 are valid.
  if (blanketIndex < -1 || blanketIndex >= blankets) {
    problems.Report(*this, "lies on a blanket that isn't there");
  }
}

void WeedElement::FindProblems(LevelProblems& problems) const {
  CardElement::FindProblems(problems);
  problems.NeedCards(*this, weededCardIds);
}

void BlanketElement::FindProblems(LevelProblems& problems) const {
  problems.NeedCards(*this, cardsOnBlanketIDs);
}

void BlockerElement::FindProblems(LevelProblems& problems) const {
  problems.NeedCards(*this, blockedElementsIDs);
  if (cards.empty()) problems.Report(*this, "has no symbols");
}

void ClamCrackerElement::FindProblems(LevelProblems& problems) const {
  problems.NeedCards(*this, cardsInsideIds);
}

void RopeElement::FindProblems(LevelProblems& problems) const {
  problems.NeedCards(*this, {firstCardId, secondCardId});
}

// Works in two stages: checks that need no valid ids come first, and only when they find nothing
// are the elements' references followed.
std::vector<std::string> LevelSetup::FindProblems() const {
  if (levelNodes.empty()) return {"it has no elements"};

  LevelProblems problems(*this);
  const int count = static_cast<int>(levelNodes.size());
  const auto isElement = [count](int id) { return id >= 0 && id < count; };

  if (GetSpawnedCards().empty()) problems.sentences.push_back("no card lies on its board");
  if (GetElementOfType<TalonCardElement>().empty()) {
    problems.sentences.push_back("its talon is empty");
  }
  if (std::min(lowestValue, highestValue) == CardValue::None) {
    problems.sentences.push_back("its deck has no values");
  }
  for (int i = 0; i < count; ++i) {
    const LevelElement& element = *levelNodes[i];
    if (element.id != i) problems.Report(element, "stands at place " + std::to_string(i));
    if (!std::ranges::all_of(element.nodesAboveIds, isElement)) {
      problems.Report(element, "lies under an element that isn't there");
    }
  }
  if (!problems.sentences.empty()) return problems.sentences;  // what follows goes by the ids

  // Shared by all starting points, so elements found Done aren't walked again.
  std::vector<Visit> visits(levelNodes.size(), Visit::Open);
  for (const auto& node : levelNodes) {
    if (!EndsAbove(*this, *node, visits)) problems.Report(*node, "lies above itself");
    node->FindProblems(problems);
  }
  return problems.sentences;
}
