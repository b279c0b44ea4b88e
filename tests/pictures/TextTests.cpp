/*
 * Checks how texts are laid out, measured and drawn in many languages. Tests of TextLayout need
 * only an app with fonts: they ask for lines, sizes and the boxes of characters, whose y goes from
 * 0 at the top of the box down into the negative. Tests of WorldText draw a label before and after
 * the fonts change, without setting its text again, and compare the frames. Characters are counted
 * as a reader sees them, so tags that are understood do not count.
 */
#include <cmath>

#include "TestStage.h"
#include "engine/Bundle.h"
#include "engine/Fonts.h"
#include "engine/TextLayout.h"
#include "engine/WorldText.h"
#include "rules/Languages.h"

namespace {

// The middle of a character, from the box's upper left corner.
Vec2 MiddleOf(const TextLayout& layout, int character) {
  return layout.CharacterRect(character).Center();
}

}  // namespace

TEST_CASE("a text wraps in its box, and stands where it is aligned") {
  TestApp app({Folder(MADE_CONTENT_FOLDER)});
  const std::string text = "The water is clear again";
  const float line = TextLayout(text, {}).Size().y;

  const TextLayout wrapped(
      text, {.align = HorizontalAlign::Right, .verticalAlign = VerticalAlign::Bottom}, {200, 300});
  CHECK(wrapped.LineCount() == 2);
  CHECK(wrapped.Size().x <= 200);
  CHECK(wrapped.CharacterRect(wrapped.CharacterCount() - 1).Right() ==
        doctest::Approx(200).epsilon(0.01));
  // Two lines stand on the bottom of a box 300 high, so the first begins two line heights above
  // -300.
  CHECK(wrapped.CharacterRect(0).Top() == doctest::Approx(-300 + 2 * line).epsilon(0.01));

  // "here" would stand alone: the first line gives it a word.
  const std::string words = "The water is clear again here";
  const float width = TextLayout("The water is clear again", {}).Size().x + 2;
  const TextLayout even(words, {}, {width, 0});
  CHECK(even.LineCount() == 2);
  // A plain ASCII text has one character a byte, so the place found in the string, 19, is also the
  // character's number.
  CHECK(even.CharacterRect(static_cast<int>(words.find("again"))).Top() < -line / 2);

  const TextLayout whole(text, {.wraps = false}, {200, 300});
  CHECK(whole.LineCount() == 1);
  // Character 12 of 24 is the middle of the text. It belongs at 100, half the box's width, even if
  // the line is wider than the box; the epsilon allows about 20.
  CHECK(MiddleOf(whole, 12).x == doctest::Approx(100).epsilon(0.2));
}

TEST_CASE("lines break between sentences or in the middle, and none ends with a torn-off word") {
  TestApp app({Folder(MADE_CONTENT_FOLDER)});
  const struct {
    // The box has space for all of room, yet the break must come before next. In the first case
    // "i" would still fit, but has to begin the second line.
    std::string line, next, room;  // as wide as the box
  } cases[] = {{"Brama stoi otworem ", "i wcale nie skrzypi.", "Brama stoi otworem i"},
      {"That was the gate. ", "I only said hello.", "That was the gate. I"},
      {"Hier wächst nichts. ", "Der Maulwurf gräbt.", "Hier wächst nichts. Der"},
      {"Built it myself. ", "For two people and a thermos flask. It has to settle first, though.",
          "Built it myself. For"},
      {"Built it myself. ", "For two people and a thermos flask.",
          "Built it myself. For two people and a thermos"},
      {"Your star! Please don't lick it. ", "Everybody licks it.",
          "Your star! Please don't lick it. Everybody licks"},
      {"Pepper. This explains why ", "nobody came back on Sunday.",
          "Pepper. This explains why nobody came back on"}};
  for (const auto& [line, next, room] : cases) {
    CAPTURE(line);
    // The 2 is a little slack, so that room fits in spite of rounding.
    const TextLayout layout(line + next, {}, {TextLayout(room, {}).Size().x + 2, 0});
    // The count of line is also the number of the first character of next. For "Brama stoi otworem
    // " that is 19, and 17, two before it, is the last letter ahead of the space.
    const int begins = TextLayout(line, {}).CharacterCount();
    CHECK(layout.CharacterRect(begins).Top() < layout.CharacterRect(begins - 2).Top());
  }
}

TEST_CASE(
    "a text that fits no better than its smallest size keeps that, others grow to their box") {
  TestApp app({Folder(MADE_CONTENT_FOLDER)});
  const TextStyle style{.size = 60, .smallestSize = 20};
  CHECK(TextLayout("Go", style, {300, 100}).FontSize() == 60);

  const TextLayout fitted("Watering the garden", style, {200, 60});
  CHECK(fitted.FontSize() < 60);
  CHECK(fitted.FontSize() > 20);
  // The tenth leaves room for rounding in the measured size.
  CHECK(fitted.Size().x <= 200.1f);
  CHECK(fitted.Size().y <= 60.1f);
  // Too wide for the box even at 20 and without a space to break at, it keeps the smallest size
  // and sticks out.
  CHECK(TextLayout("Donaudampfschifffahrt", style, {60, 20}).FontSize() == 20);
}

TEST_CASE("a point on a text finds its word and its place for a cursor") {
  TestApp app({Folder(MADE_CONTENT_FOLDER)});
  const TextLayout layout("I accept the <color=#FF0000>terms</color>, please", {.wraps = false});
  CHECK(layout.CharacterCount() == 26);

  const struct {
    int character;
    std::string word;
  } cases[] = {{0, "I"}, {2, "accept"}, {7, "accept"}, {13, "terms"}, {18, ""}, {25, "please"}};
  // Without its tags the text has 26 characters, counted from 0: "terms" starts at 13, the comma
  // at 18 belongs to no word, and 25 is the last letter.
  for (const auto& expected : cases) {
    CAPTURE(expected.character);
    const Vec2 point = MiddleOf(layout, expected.character);
    CHECK(layout.WordAt(point) == expected.word);
    // A little left of a character's middle, the cursor goes before that character.
    CHECK(layout.CharacterAt(point - Vec2(1, 0)) == expected.character);
  }
  CHECK(layout.WordAt({-5, -5}) == "");
  // Beyond the end the cursor's place is 26, one after the last character.
  CHECK(layout.CharacterAt({1000, -10}) == 26);
}

TEST_CASE("a text that is already seen takes the letters of another language") {
  TestStage stage;
  WorldText& text = SceneObject::Create("Label").Add<WorldText>();
  text.style.size = 200;
  text.SetText("骨");  // bone: its upper corner looks left in China, and right in Japan
  const Pixels before = stage.Draw();
  App::State<Fonts>().SetLanguage("ja");
  CHECK(stage.Draw().bytes != before.bytes);
  App::State<Fonts>().SetLanguage("de");
  // Equal bytes show that the label went back to its first letters and kept none of the Japanese
  // ones.
  CHECK(stage.Draw().bytes == before.bytes);
}

TEST_CASE("letters that arrive while the game runs are used at once") {
  TestStage stage;
  WorldText& title = SceneObject::Create("Title").Add<WorldText>();
  title.style.font = Font::Title;
  title.style.size = 200;
  title.SetText("庭");
  const Pixels before = stage.Draw();
  // Adds the fonts after the title was drawn once, so what was remembered for this character has
  // to be given up.
  stage.files.AddContent(Bundle::Open(MADE_CONTENT_FOLDER "/Bundles/fonts"));
  CHECK(stage.Draw().bytes != before.bytes);
}

TEST_CASE("the game has letters for all its languages, and says when it lacks some") {
  TestApp app({Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
  std::vector<std::string> warnings;
  const auto subscription = app.logger->Listen([&](const LogEntry& entry) {
    if (entry.level == LogLevel::Warning) warnings.push_back(entry.message);
  });
  Fonts& fonts = App::State<Fonts>();
  fonts.pango();
  // Goes up to and including Unknown, whose text file needs letters as well.
  for (int i = 0; i <= static_cast<int>(rules::LanguageId::Unknown); ++i) {
    fonts.SetLanguage(std::string(rules::TextFileOf(static_cast<rules::LanguageId>(i))));
  }
  CHECK(warnings.empty());
  fonts.SetLanguage("am");
  // The whole list is compared, so the warning must come exactly once.
  CHECK(warnings == std::vector<std::string>{"No font has the letters of the language am"});
}

TEST_CASE("odd texts are shown as they are") {
  TestApp app({Folder(MADE_CONTENT_FOLDER)});
  // Tags that are not understood or not closed stay as text: "<b>open" has 3 + 4 = 7 characters. A
  // broken byte counts as one character, and so does <br>, which makes 3 + 1 + 5 = 9. The eleven
  // bytes of the last text are seen as a single character.
  const std::pair<const char*, int> cases[] = {{"", 0}, {"a < b && c > d", 14}, {"<b>open", 7},
      {"<color=nocolor>x</color>", 24}, {"broken \xff byte", 13}, {"two<br>lines", 9},
      {"\xF0\x9F\x91\xA9\xE2\x80\x8D\xF0\x9F\x8C\xBE", 1}};
  for (const auto& [text, characters] : cases) {
    CAPTURE(text);
    CHECK(TextLayout(text, {}).CharacterCount() == characters);
  }
}
