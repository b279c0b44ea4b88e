/*
 * Checks that stored preferences survive reopening, background saving, damaged files and a killed
 * process. Most cases write through one Preferences object and then open another on the same
 * folder, or read preferences.json itself, so that the disc answers and not the memory. Each case
 * has its own temporary folder.
 */
#include "engine/Preferences.h"

#include <doctest/doctest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <csignal>
#include <limits>
#include <stdexcept>

#include "TemporaryFolder.h"
#include "TestLog.h"

TEST_CASE("preferences come back as they were") {
  const TestLog log;
  const TemporaryFolder temporary;
  {
    // Nothing here calls Save, so the values must have reached the disc by the time this object is
    // destroyed at the closing brace.
    Preferences preferences(temporary.path);
    preferences.SetInt("player id", std::numeric_limits<int>::min());
    preferences.SetFloat("volume", 0.1f);
    preferences.SetFloat("whole", 2);
    preferences.SetString("player name", "Zoë \"Rose\"\n@Gärtner");
    preferences.SetInt("gone", 1);
    preferences.DeleteKey("gone");
  }
  const Preferences preferences(temporary.path);
  CHECK(preferences.GetInt("player id") == std::numeric_limits<int>::min());
  CHECK(preferences.GetFloat("volume") == 0.1f);
  CHECK(preferences.GetFloat("whole") == 2);
  CHECK(preferences.GetString("player name") == "Zoë \"Rose\"\n@Gärtner");
  CHECK_FALSE(preferences.HasKey("gone"));

  // The float must be written in its short form; widened to a double, 0.1f would print as
  // 0.10000000149011612. The comma belongs to the match because "whole" follows.
  CHECK(Folder(temporary.path).Read("preferences.json")->find("\"volume\": 0.1,") !=
        std::string::npos);
}

TEST_CASE("a fallback answers for a missing key and for one of another type") {
  const TestLog log;
  const TemporaryFolder temporary;
  Preferences preferences(temporary.path);
  CHECK(preferences.GetInt("stars", 3) == 3);
  CHECK(preferences.GetInt("stars") == 0);

  preferences.SetString("stars", "many");
  CHECK(preferences.GetInt("stars", 3) == 3);
  CHECK(preferences.GetFloat("stars", 0.5f) == 0.5f);

  preferences.SetInt("stars", 4);
  CHECK(preferences.GetInt("stars", 3) == 4);
  CHECK(preferences.GetString("stars", "none") == "none");

  preferences.DeleteAll();
  CHECK_FALSE(preferences.HasKey("stars"));
  // JSON has no number for NaN, so it must be refused when it is set, not when it is saved.
  CHECK_THROWS_AS(preferences.SetFloat("stars", std::nanf("")), std::invalid_argument);
}

TEST_CASE("saving in the background ends with the last values on the disc") {
  const TestLog log;
  const TemporaryFolder temporary;
  Preferences preferences(temporary.path);
  for (int frame = 1; frame <= 100; frame++) {
    preferences.SetInt("frame", frame);
    preferences.SaveInBackground();
  }
  // No background save of an older frame may land after this one, or the file would hold less than
  // 100.
  preferences.Save();
  CHECK(Folder(temporary.path).Read("preferences.json") == "{\n  \"frame\": 100\n}\n");
}

TEST_CASE("a damaged file is kept, what can be read is used, and no value is logged") {
  // Expected stars are 0 where the text as a whole can't be used: empty, cut off, or not an
  // object. In the last two only single values are unusable, such as 18446744073709551615, which
  // fits no int, and the 7 survives.
  const struct {
    std::string text;
    int stars;
  } cases[] = {
      {"", 0},
      {"{ \"stars\": 7, \"player auth id\": \"s3cret", 0},
      {"[\"s3cret\"]", 0},
      {"{ \"player auth id\": [\"s3cret\"], \"stars\": 7 }", 7},
      {"{ \"coins\": 18446744073709551615, \"huge\": 1e300, \"stars\": 7 }", 7},
  };

  TestLog log;
  const TemporaryFolder temporary;
  const Folder folder(temporary.path);
  int number = 1;
  for (const auto& damaged : cases) {
    CAPTURE(damaged.text);
    folder.WriteWhole("preferences.json", damaged.text);
    CHECK(Preferences(folder).GetInt("stars") == damaged.stars);
    // The second opening must find a repaired file: the same stars, and no second error in the log
    // below.
    CHECK(Preferences(folder).GetInt("stars") == damaged.stars);

    const std::string kept = "preferences.damaged-" + std::to_string(number++) + ".json";
    CHECK(folder.Read(kept) == damaged.text);
    // Comparing the whole text also proves that "s3cret" isn't logged.
    CHECK(log.TakeErrors() ==
          "The preferences were damaged. What could be read is kept, the old file is now " + kept +
              "\n");
  }
}

TEST_CASE("a kill at any moment leaves the old or the new preferences, whole") {
  const TestLog log;
  const TemporaryFolder temporary;
  int round = 0;
  for (int kill = 0; kill < 30; kill++) {
    int started[2];
    REQUIRE(pipe(started) == 0);
    const pid_t writer = fork();
    if (writer == 0) {
      Preferences preferences(temporary.path);
      const int first = preferences.GetInt("round");
      for (int next = first + 1; next < first + 10000; next++) {
        preferences.SetInt("round", next);
        // Length and letter both follow from the round, so a mixture of two saves shows. Round 30
        // gives 20002 times 'e', as 30 % 7 is 2 and 30 % 26 is 4.
        preferences.SetString("long text", std::string(20000 + next % 7, 'a' + next % 26));
        preferences.Save();
        // Tells the parent that one new round is saved, without which last > round could fail.
        if (next == first + 1) (void)!write(started[1], "!", 1);
      }
      _exit(1);
    }
    // With its own writing end closed, the parent's read returns 0 if the child dies early,
    // instead of waiting forever.
    close(started[1]);
    char sign;
    CHECK(read(started[0], &sign, 1) == 1);
    // Spreads the kills over 1.5 milliseconds: 0, 97, 194 and so on, up to 1455, then 52.
    usleep(kill * 97 % 1500);
    ::kill(writer, SIGKILL);
    // Waits until the child is really gone, so that nothing writes while the folder is read.
    waitpid(writer, nullptr, 0);
    close(started[0]);

    const Preferences preferences(temporary.path);
    const int last = preferences.GetInt("round");
    CHECK(last > round);
    CHECK(preferences.GetString("long text") == std::string(20000 + last % 7, 'a' + last % 26));
    round = last;
  }
}
