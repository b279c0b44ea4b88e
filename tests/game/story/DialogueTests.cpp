/*
 * Tells small stories to a player made of taps and waits, and checks what is on the stage, in the
 * garden and in the log afterwards. A story is a list of nodes, each with a kind, its fields as
 * JSON and, if need be, edges to other nodes; the Storyteller makes a running game of it and
 * counts how often it finished. One list with many kinds of node is played whole and skipped at
 * many places, and the other cases each take a few nodes whose effects meet or overlap.
 */
#include "engine/Bundle.h"
#include "engine/CanvasGroup.h"
#include "engine/Image.h"
#include "engine/Picture.h"
#include "engine/Text.h"
#include "game/story/Storyteller.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"
#include "story/TutorialManager.h"
#include "story/dialogue/Character.h"
#include "story/garden/RuntimeGardenElement.h"
#include "story/tutorial/TutorialObject.h"

namespace {

using Errors = std::vector<std::string>;

// All that can happen in a dialogue.
const std::vector<StoryNode> everyKind = {
    {"Action", ""},
    {"SkipEnable", R"("enable":0)"},
    {"MoveAction", R"("who":"Tom","pose":"happy","side":1,"barsHeight":42)"},
    {"SpeakAction", R"("who":"Alice","say":"Look!","pose":"happy","barsHeight":42,"side":"Left1")"},
    {"PoseAction", R"("who":"Tom","pose":"laughing")"},
    {"CharacterObject", R"("who":"Tom","name":"cake","position":{"x":0,"y":152})"},
    {"CloudeNode", R"("spriteName":"cake","side":0)"},
    {"CloudeNode", R"("movement":1,"side":0)"},
    {"Object", R"("name":"basket","spawnPosition":{"x":40,"y":60},"scale":{"x":1,"y":1,"z":1})"},
    {"MoveObject", R"("objectName":"basket","pos":{"x":90,"y":0,"z":0},"time":0.2,"posTween":4)"},
    {"ElementPresentation",
        R"("objectName":"PresentationCard","spriteName":"key","text":"A key","scale":{"x":1,"y":1})"},
    {"ControllSpeachBubble", R"("move":1)"},
    {"TitleText", R"("text":"Later","duration":0.3,"waitUntilEnds":true)"},
    {"TitleText", R"("action":1,"duration":0.1)"},
    {"Transition", R"("transition":"fade","duration":0.2)"},
    {"ChangeBackground", R"("background":"blur")"},
    {"ChangeBackground", R"("background":"BlurUI")"},
    {"SetImageBackground", R"("spriteName":"kitchen")"},
    {"Transition", R"("transition":"fade","action":1,"duration":0.2)"},
    {"CustomTransition", R"("duration":0.3,"colorHexa":"#122B40","textureName":"iris")"},
    {"CustomTransition", R"("duration":0.3,"movement":1,"textureName":"sweep")"},
    {"TVEffectAction", R"("fadeEffectTime":1)"},
    {"FullScreenSprite", R"("spriteId":"kitchen")"},
    {"DelayAction", R"("delay":0.3)"},
    {"FullScreenSprite", R"("movement":1)"},
    {"CameraShakeNode", R"("duration":0.3,"maxXOffset":9,"maxYOffset":9,"frequency":30)"},
    {"ElementFocus", R"("element":"gate","time":0.2,"amount":1.4,"tween":4)"},
    {"Decotarion", R"("id":"gate","group":"decoration","appearance":2,"time":0.2)"},
    {"ElementFocus", R"("movement":1,"time":0.2,"tween":4)"},
    {"BlinkingObject", R"("element":"gate")"},
    {"ClickebleObject", R"("element":"gate","title":"Knock","offset":{"x":0,"y":110})"},
    {"ChangeGardenSetup", R"("setupName":"garden_half","appearance":1,"time":0.2)"},
    {"ChangeGarden", R"("gardenId":"garden1")"},
    {"TelephonePopupShowHide", R"("who":"Hazel")"},
    {"TelephoneFrameShowHide", R"("bgName":"kitchen")"},
    {"TelephoneFrameMove", R"("time":0.2,"procentage":50,"ease":4)"},
    {"TelephoneBackgroundChange", R"("bgName":"kitchen","background":1)"},
    {"TelephoneFrameShowHide", R"("movement":1)"},
    {"MessengerPopupShowHide", R"("from":"Hazel","text":"P:Dear?;A:Yes;P:Dear?; ;P:Cake!")"},
    {"MessengerPopupShowHide", R"("from":"Hazel","movement":1)"},
    {"EmailPopupShowHide", R"("from":"Ace","title":"You","text":"Have won!")"},
    {"EmailPopupShowHide", R"("from":"Ace","movement":1)"},
    {"NewTask", R"("taskId":"e1_gate")"},
    {"NewTask", R"("move":1)"},
    {"FurnitureChoice", R"("furnitureName":"chair")"},
    {"PhoneNumberChoice", R"("numbers":"1,2")"},
    {"StartNewGamePlus", ""},
    {"ChoiceAction", R"("choices":"Yes,No")"},
};

// One step of a player who wants to see it all: he answers, chooses, taps on what is meant, and
// otherwise on the stage.
void GoOn(Storyteller& story) {
  SceneObject& stage = story.Layout();
  const SceneObject& answers = *stage.At("Choices/List");
  // Answers come first, since a choice goes on by an answer and not by a tap on the stage. The
  // first one is always taken.
  if (answers.IsActive() && answers.ChildCount() > 0) {
    TestFinger{story.app}.Tap(answers.Child(0));
  } else if (stage.At("Arrow")->IsActive() && !stage.At("Main")->IsActive()) {
    // While the story waits for a tap on an element, the stage itself is switched off. The gate is
    // the element that the list of nodes asks for.
    TestFinger{story.app}.Tap(*FindObject("Gate")->At("Hit"));
  } else {
    // Accepting a look may already end the dialogue, so the stage is tapped only if there is still
    // something to go on with.
    story.Tap("Decoration/Tray/Accept");
    if (story.IsPlaying()) story.Tap("Main");
  }
  // Time passes after each step, so that nodes which only wait get on as well.
  story.app.Play(0.25);
}

}  // namespace

TEST_CASE("a dialogue with every kind of node plays to its end") {
  // The line in front of the JSON is a comment, and the reader of dialogue files has to accept it.
  Storyteller story("// With a note by who has written it.\n" + DialogueFile(everyKind));
  story.Tell();
  // The limit of 120 steps, with 0.25 seconds each, makes a dialogue that got stuck fail after
  // half a minute of game time instead of running forever.
  for (int step = 0; step < 120 && story.IsPlaying(); ++step) GoOn(story);

  CHECK(story.finished == 1);
  const NotebookManager& notebook = *Manager::Get<NotebookManager>();
  CHECK(notebook.IsTaskAvaliable("e1_gate"));
  CHECK(Manager::Get<GardenManager>()->GetElement("gate"));
  story.Wait(2);
  // The last choice comes after StartNewGamePlus, and yet that node decides where the player is
  // once the dialogue has ended.
  CHECK(story.Place() == "EraseAccountState");
}

TEST_CASE("wherever a dialogue is skipped, it ends once and leaves nothing behind") {
  // Each round starts a new game and goes two steps further before it skips: 0, 2, 4 and so on.
  // The round in which the dialogue ends by itself is the last, and there nothing is skipped.
  for (int steps = 0, isWhole = false; !isWhole; steps += 2) {
    CAPTURE(steps);
    std::vector<StoryNode> nodes = everyKind;
    // This node leads away to another state, as the case above shows, while here each round must
    // end in the main hub.
    std::erase_if(nodes, [](const StoryNode& node) { return node.kind == "StartNewGamePlus"; });
    Storyteller story(nodes);
    story.Tell();
    for (int step = 0; step < steps && story.IsPlaying(); ++step) GoOn(story);
    isWhole = !story.IsPlaying();
    if (!isWhole) story.Tap("Skip");
    story.Wait(7);  // longer than any node waits

    CHECK(story.finished == 1);
    CHECK(story.Place() == "MainHubState");
    CHECK_FALSE(FindObject("Dialogue"));
    CHECK_FALSE(FindObject("Full Screen Image"));
    // Focus and shake move and scale the view, so a skip in the middle of either has to put it
    // back to its size and place.
    CHECK(FindObject("View")->scale.x == 1);
    CHECK(glm::length(FindObject("View")->position) < 0.01f);
  }
}

TEST_CASE("a pause that was skipped never ends") {
  Storyteller story({{"DelayAction", R"("delay":5)"}, {"SpeakAction", ""}});
  // The skip comes after 1 second, and the wait of 6 goes past the moment when the pause of 5
  // would have ended. If that end still counted, the dialogue would finish twice or go on to the
  // next node.
  story.Tell().Wait(1).Tap("Skip").Wait(6);
  CHECK(story.finished == 1);
}

TEST_CASE("each answer leads along its own edge, and one without an edge ends the dialogue") {
  const struct {
    int answer;
    // Empty where the answer has no edge and the dialogue must be over.
    std::string said;
  } cases[] = {{0, "Left"}, {1, "Right"}, {2, ""}};
  for (const auto& expected : cases) {
    CAPTURE(expected.answer);
    // The numbers in braces are edges to nodes: answer 0 leads to node 1 and answer 1 to node 2,
    // while Home has none. The edge to 9 keeps the left line from running on into the right one.
    Storyteller story({{"ChoiceAction", R"("choices":"Left,Right,Home")", {1, 2}},
        {"SpeakAction", R"("say":"Left")", {9}}, {"SpeakAction", R"("say":"Right")"}});
    story.Tell();
    TestFinger{story.app}.Tap(story.At("Choices/List").Child(expected.answer));
    story.app.Play(0.1);
    CHECK(story.IsPlaying() == !expected.said.empty());
    // There is no line to read once the dialogue is over.
    if (!story.IsPlaying()) continue;
    CHECK(story.At("Speech/Bubble/Text").Get<Text>().GetText() == expected.said);
  }
}

TEST_CASE("the speech bubble is there when a line or a node wants it, and else it isn't") {
  const StoryNode show{"ControllSpeachBubble", R"("move":0)"};
  const StoryNode hide{"ControllSpeachBubble", R"("move":1)"};
  const StoryNode line{"SpeakAction", ""}, pause{"DelayAction", R"("delay":1)"};
  const struct {
    std::vector<StoryNode> nodes;
    // What the bubble must be in the end: the last node that shows or hides it decides, and a new
    // line brings it back without being asked to.
    float alpha;
  } cases[] = {{{hide}, 0}, {{hide, pause, show}, 1}, {{hide, pause, show, pause, hide}, 0},
      {{hide, line}, 1}};
  for (const auto& expected : cases) {
    CAPTURE(expected.nodes.size());
    std::vector<StoryNode> nodes = expected.nodes;
    // The line in front makes the bubble appear first, so that there is something to hide. The
    // long pause at the end keeps the dialogue open until the bubble is checked.
    nodes.insert(nodes.begin(), line);
    nodes.push_back({"DelayAction", R"("delay":60)"});
    Storyteller story(nodes);
    // The tap leaves the first line, and 3 seconds are enough for the two pauses of 1 second that
    // the longest case has.
    story.Tell().Wait().Tap("Main").Wait(3);
    CHECK(story.At("Speech/Bubble").Get<CanvasGroup>().alpha == expected.alpha);
  }
}

TEST_CASE("who listens is calm after somebody else's next line, unless his hands are full") {
  Storyteller story({{"SpeakAction", R"("who":"Alice","pose":"giving","side":0)"},
      {"SpeakAction", R"("who":"Hazel","pose":"surprised","side":1)"},
      {"SpeakAction", R"("who":"Tom","pose":"proud","side":3)"},
      {"SpeakAction", R"("who":"Tom","pose":"cross","side":3)"}});
  const auto poseOf = [](const char* who) {
    return FindObject(who)->Get<DialogueEngine::Character>().activePose->Owner().name;
  };
  // Alice's line is there at the start, so two presses lead past Hazel's to the first of Tom's.
  // Hazel keeps her look during that one and turns happy with his second.
  story.Tell().Wait().Press("Main").Press("Main");
  CHECK(poseOf("Hazel") == "surprised");
  story.Press("Main");
  CHECK(poseOf("Hazel") == "happy");
  // Alice has been silent for longest, but giving is a pose with something in the hands, and it is
  // kept.
  CHECK(poseOf("Alice") == "giving");
  CHECK(poseOf("Tom") == "cross");
}

TEST_CASE("what the story waits for is tapped itself, or the arrow or the sign that points at it") {
  // The empty target stands for the element itself; the other two are the arrow and the sign on
  // it.
  for (const char* target : {"", "Arrow", "Arrow/Title"}) {
    CAPTURE(target);
    Storyteller story({{"Decotarion", R"("id":"gate","group":"decoration","appearance":2)"},
        {"ClickebleObject", R"("element":"gate","title":"Knock","offset":{"x":0,"y":110})"},
        {"DelayAction", R"("delay":60)"}});
    story.Tell().Wait(2).Tap("Decoration/Tray/Accept").Wait(2);
    // With the stage switched off, a tap anywhere else cannot carry the story on. That it is
    // active again after the tap shows that the wait is over.
    CHECK_FALSE(story.At("Main").IsActive());
    // The arrow points at the element and could catch a tap in its middle, so the finger goes 70
    // to the right, where it meets the gate.
    const Vec2 besideTheArrow = TestFinger::PlaceOf(*FindObject("Gate")->At("Hit")) + Vec2(70, 0);
    TestFinger{story.app}.Tap(*target ? TestFinger::PlaceOf(story.At(target)) : besideTheArrow);
    CHECK(story.At("Main").IsActive());
  }
}

TEST_CASE("a finger that meets another look when the choice is made changes nothing") {
  Storyteller story({{"Decotarion", R"("id":"gate","group":"decoration","appearance":2)"},
      {"DelayAction", R"("delay":60)"}});
  story.Tell().Wait(2).Tap("Decoration/Tray/Accept");
  // No time passes between Accept and this tap, so the tray's buttons may still be there. The look
  // accepted was number 0, and the late finger must not make it 2.
  TestFinger{story.app}.Tap(story.At("Decoration/Tray/Buttons").Child(2));
  story.Wait(1);
  CHECK(Manager::Get<GardenManager>()->GetRuntimeElement("gate")->currentElement == 0);
}

TEST_CASE("each look stands in its place, also when the player goes through them quickly") {
  // A look takes a second to appear and the player changes it every 0.1 seconds, so several
  // changes are under way at once.
  Storyteller story(
      {{"Decotarion", R"("id":"gate","group":"decoration","appearance":2,"time":1)"}});
  story.Tell().Wait(2);
  SceneObject& gate = *FindObject("Gate");
  // The order among siblings is recorded for the way and the three looks. A change that moves a
  // look for its fade has to bring it back to its old index, even if the next change interrupts
  // it.
  const auto places = [&gate] {
    std::vector<int> places;
    for (const char* part : {"Way", "a", "b", "c"}) places.push_back(gate.At(part)->SiblingIndex());
    return places;
  };
  const std::vector<int> before = places();
  // The last tap is on look 1, which is why b must be seen in the end and a must not.
  for (const int look : {1, 2, 1, 0, 1}) {
    TestFinger{story.app}.Tap(FindObject("Tray")->At("Buttons")->Child(look));
    story.Wait(0.1);
  }
  story.Wait(2);
  CHECK(places() == before);
  CHECK(gate.At("b")->IsActive());
  CHECK_FALSE(gate.At("a")->IsActive());
}

TEST_CASE("what a story moves is moved in all looks among which the player chooses") {
  // The object moved is found by its name, and each look has a door of that name. If only the one
  // in sight were scaled, the door would jump back as soon as the player took another look.
  Storyteller story({{"MoveObject", R"("objectName":"Gate Left","scale":{"x":0.5,"y":1,"z":1})"},
      {"Decotarion", R"("id":"gate","group":"decoration","appearance":2)"}});
  story.Tell().Wait(2);
  for (const char* door : {"a/Gate Left", "b/Gate Left", "c/Gate Left"}) {
    CAPTURE(door);
    CHECK(FindObject("Gate")->At(door)->scale.x == 0.5f);
  }
}

TEST_CASE("what a story puts into the garden and takes away at once leaves it as it was") {
  // The closing brace is added elsewhere, so the same fields serve for both nodes: the second one
  // appends an action of 1, which takes the tree away again.
  const std::string tree = R"("id":"round_tree","group":"decoration","appearance":1,"time":1)";
  Storyteller story({{"Decotarion", tree}, {"Decotarion", tree + R"(,"action":1)"},
      {"DelayAction", R"("delay":60)"}});
  // Appearing takes a second, but the removal follows at once. After 3 seconds both changes are
  // over, and the wild state from before must have won.
  story.Tell().Wait(3);
  SceneObject& place = Manager::Get<GardenManager>()->GetRuntimeElement("round_tree")->Owner();
  CHECK(place.At("wild")->IsActive());
  CHECK_FALSE(place.At("green")->IsActive());
}

TEST_CASE("who is asked to choose a look reads the question before he takes one") {
  Storyteller story({{"Decotarion", R"("id":"gate","group":"decoration","appearance":2)"}});
  story.Tell().Wait(2);
  // The tutorial opens on top of the tray that is already waiting for a choice.
  Manager::Get<TutorialManager>()->Show(
      App::State<Content>().Get<TutorialObject>("tutorials/decoration"));
  story.Wait(3);
  // This tap is meant for the third look but must be held back by the tutorial: the tutorial stays
  // open and the gate keeps look 0.
  TestFinger{story.app}.Tap(FindObject("Tray")->At("Buttons")->Child(2));
  story.Wait(1);
  CHECK(story.Place() == "TutorialState");
  CHECK(Manager::Get<GardenManager>()->GetRuntimeElement("gate")->currentElement == 0);
}

TEST_CASE("a cloud of thoughts that goes over to somebody else at once is seen there") {
  // The third node hides the cloud on one side, and the fourth shows it on the other without a
  // pause between them.
  Storyteller story(
      {{"CloudeNode", R"("spriteName":"cake","side":1)"}, {"DelayAction", R"("delay":1)"},
          {"CloudeNode", R"("spriteName":"cake","side":1,"movement":1)"},
          {"CloudeNode", R"("spriteName":"cake","side":0)"}, {"DelayAction", R"("delay":60)"}});
  story.Tell().Wait(5);
  // If the fade of the hidden cloud went on after the new one had begun, it would end at an alpha
  // of 0.
  CHECK(story.Layout().At("ThinkingCloud")->Get<CanvasGroup>().alpha == 1);
}

TEST_CASE("of two backgrounds that follow each other at once, the later one stays") {
  Storyteller story({{"TelephonePopupShowHide", R"("who":"Hazel")"},  // behind it, one appears
      {"DelayAction", R"("delay":1)"}, {"ChangeBackground", R"("background":"Dusk")"},
      {"ChangeBackground", R"("background":"Party")"}, {"DelayAction", R"("delay":60)"}});
  // Ten seconds give both changes time to end, so a late end of the first could not go unseen.
  // Dusk has to be gone and not merely covered by Party.
  story.Tell().Wait(10);
  CHECK(story.Layout().At("Background/Party"));
  CHECK_FALSE(story.Layout().At("Background/Dusk"));
}

TEST_CASE("a story that is broken is told as far as it goes, and the log says what is wrong") {
  const struct {
    std::string file;
    // Each entry is only the beginning of a message, so the rest of it, such as the parser's own
    // words, may change freely.
    Errors errors;
  } cases[] = {
      {"{", {"Dialogues/Files/test.json: "}},
      {DialogueFile({{"DanceAction", ""}}), {"Dialogues/Files/test.json: node 0: there is no kind "
                                             "of node DialogueEngine.DanceAction"}},
      {DialogueFile({{"SpeakAction", R"("side":7)"}}),
          {"Dialogues/Files/test.json: node 0: side: 7 is none of "}},
      {R"({"graph":{"startNode":3,"nodes":[]}})", {"test: there is no node to start with"}},
      {DialogueFile({{"Action", "", {8}}}), {"test: there is no node 8, so the dialogue ends"}},
      {DialogueFile({{"Action", "", {1}}, {"Action", "", {0}}}), {"test: it runs in a circle"}},
      {DialogueFile({{"MoveAction", R"("who":"Nobody")"}}),
          {"There is no character named: Nobody", "test: Nobody is not there"}},
      {DialogueFile({{"PoseAction", R"("who":"Tom")"}}), {"test: Tom is not there"}},
      {DialogueFile({{"Object", R"("name":"cloak")"}}), {"There is no prop named cloak"}},
      {DialogueFile({{"Transition", R"("transition":"magic")"}}),
          {"There is nothing called magic"}},
      {DialogueFile({{"CustomTransition", R"("duration":0.1,"textureName":"stars")"}}),
          {"Cant find stars from custom transition"}},
      {DialogueFile({{"ClickebleObject", R"("element":"moon")"}}),
          {"Wrong element name in parameter moon"}},
      {DialogueFile({{"Decotarion", R"("id":"gate","group":"night")"}}),
          {"gate has no look of the group night"}},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.file);
    // A file that cannot be read and one that fails at a single node are told in the same way.
    // Both must end in the main hub and not leave the player in an empty dialogue.
    Storyteller story(expected.file);
    story.Tell().Wait(2);
    CHECK(story.Place() == "MainHubState");
    const Errors errors = story.app.logger->TakeErrors();
    // The count is required before the loop, which reads both lists with the same index and would
    // run past the expected ones if there were more errors.
    REQUIRE(errors.size() == expected.errors.size());
    for (size_t i = 0; i < errors.size(); ++i) CHECK(errors[i].starts_with(expected.errors[i]));
  }

  Storyteller story(everyKind);
  // The story is asked for by a name that has no file, although the game itself has a good one.
  story.Tell("unwritten").Wait(2);
  CHECK(story.Place() == "MainHubState");
  CHECK(story.app.logger->TakeErrors() == Errors{"unwritten no dialog file found"});
}

TEST_CASE("whoever comes while the player reads quickly stands there like the others") {
  Storyteller story({{"SpeakAction", R"("who":"Alice","side":0)"},
      {"SpeakAction", R"("who":"Tom","side":1)"}, {"SpeakAction", R"("who":"Alice","side":0)"}});
  story.Tell();
  // Both taps come without a wait, so Tom and then Alice are called while the one before is still
  // on the way in.
  for (int line = 0; line < 2; ++line) story.Tap("Main");
  story.Wait();
  // A height of 0 is where a character stands after a complete entrance. One whose entrance was
  // cut short would be left above or below it.
  for (const char* place : {"Stage/Left 1 Alternative/Alice", "Stage/Right 1 Alternative/Tom"}) {
    CHECK(story.At(place).position.y == doctest::Approx(0));
  }
}

TEST_CASE("a look that comes later than the game is worn like the others, in the same light") {
  // Dancing has two pictures, one of them with New at the end of its name, and waving has one. The
  // first must be shown by the newer picture, the second by the only one there is.
  const std::string pictures = R"({
      "tom/Tom_dancing": {"file": "tom-1.png", "w": 8, "h": 8, "page": [8, 8]},
      "tom/Tom_dancingNew": {"file": "tom-1.png", "w": 8, "h": 8, "page": [8, 8]},
      "tom/Tom_waving": {"file": "tom-1.png", "w": 8, "h": 8, "page": [8, 8]} })";
  // The character's template knows just the pose happy, and the other pictures come from the
  // bundle, so their poses have to be made when they are asked for.
  Visitor game(
      {{"Bundles/tom", Bundle::Pack({{"art/tom-1.png", EncodePng(Pixels(8, 8, {0, 1, 0, 1}))},
                           {"art/pictures.json", pictures}})},
          {"templates/cast/Tom.json", R"({ "name": "Tom", "Widget": {}, "CanvasGroup": {},
          "Animator": { "controller": "animators/cast/Character" },
          "Character": { "characterName": "Tom", "defaultPose": "happy", "color": "#FF0000",
              "characterBundleUrl": "Cast" },
          "children": [ { "name": "happy", "Widget": {}, "CanvasGroup": {}, "Pose": {} } ] })"}});
  DialogueEngine::Character& tom =
      *Manager::Get<StoryManager>()->charactersRepo->GetCharacter("tom");
  // Placed in the layout, the character is part of the running scene, and its fades get on with
  // the waits below.
  tom.Owner().SetParent(&game.Layout());
  // Read through activePose each time, since the pose changes and each has a canvas group of its
  // own.
  const auto tint = [&tom] { return tom.activePose->Get<CanvasGroup>().tint; };

  tom.SetPose("happy");
  game.Wait(0.1);
  // The template's color #FF0000 is this red, and the first pose wears it already after 0.1
  // seconds.
  CHECK(tint() == Color{1, 0, 0, 1});
  for (const auto& [pose, picture] :
      {std::pair("dancing", "tom/Tom_dancingNew"), std::pair("waving", "tom/Tom_waving")}) {
    tom.SetPose(pose);
    game.Wait(0.1);
    CHECK(tom.activePose->Get<Image>().picture->name == picture);
    CHECK(tint() == Color());  // while it fades
    game.Wait(0.5);
    // After 0.6 seconds in all the fade is over, and a pose made from the bundle has the same tint
    // as the one from the template.
    CHECK(tint() == Color{1, 0, 0, 1});
  }
}
