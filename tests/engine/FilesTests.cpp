#include "engine/Files.h"

#include <doctest/doctest.h>
#include <sys/stat.h>

#include <thread>

#include "TemporaryFolder.h"
#include "TestApp.h"
#include "TestLog.h"
#include "engine/AudioClip.h"
#include "engine/Picture.h"

TEST_CASE("a name from outside never leaves its folder") {
  TestLog log;
  const TemporaryFolder temporary;
  const Folder outside(temporary.path);
  const Folder folder(temporary.path / "inside");
  outside.WriteWhole("secret", "the login id");
  folder.WriteWhole("deeper/file", "a leaf");
  std::filesystem::create_directory_symlink(temporary.path, folder.path / "link");
  std::filesystem::create_symlink(temporary.path / "secret", folder.path / "deeper/link");

  const std::string names[] = {"", ".", "..", "../secret", "deeper/../../secret",
      "deeper/../deeper/file", "/etc/passwd", (temporary.path / "secret").string(), "link/secret",
      "deeper/link", "deeper/", "..\\secret", std::string("deeper/file\0.png", 16)};
  for (const std::string& name : names) {
    CAPTURE(name);
    CHECK_FALSE(folder.Read(name));
    CHECK_FALSE(folder.WriteWhole(name, "weeds"));
    CHECK_FALSE(folder.Delete(name));
    CHECK(log.TakeErrors().find("No file in " + folder.path.string()) == 0);
  }
  CHECK(outside.Read("secret") == "the login id");
  CHECK(folder.Read("deeper/file") == "a leaf");
}

TEST_CASE("the error about a refused name says the name, and stays on its line") {
  TestLog log;
  CHECK_FALSE(SafeJoin("garden", "../\nError: all is lost"));
  CHECK(log.TakeErrors() ==
        "No file in garden can be named \"../?Error: all is lost\": each part must be a name\n");
}

TEST_CASE("a written file is its owner's alone, and can be listed and deleted") {
  const TestLog log;
  const TemporaryFolder temporary;
  const Folder folder(temporary.path / "new");

  CHECK(folder.WriteWhole("b/2.json", "two"));
  CHECK(folder.WriteWhole("a.json", "one"));
  CHECK(folder.WriteWhole("a.json", "o"));
  CHECK(folder.WriteWhole("b/picture.png", ""));
  CHECK(folder.Read("a.json") == "o");
  CHECK(folder.Read("b/picture.png") == "");
  CHECK_FALSE(folder.Read("b"));

  struct stat file;
  REQUIRE(stat((folder.path / "a.json").c_str(), &file) == 0);
  CHECK((file.st_mode & 0777) == 0600);

  CHECK(folder.List("", ".json") == std::vector<std::string>{"a.json", "b/2.json"});
  CHECK(folder.List("b") == std::vector<std::string>{"b/2.json", "b/picture.png"});
  CHECK(folder.List("c").empty());

  CHECK(folder.Delete("b"));
  CHECK_FALSE(folder.Delete("b"));
  CHECK(folder.List() == std::vector<std::string>{"a.json"});
}

TEST_CASE("a file that cannot be written is an error and leaves the old one") {
  TestLog log;
  const TemporaryFolder temporary;
  const Folder folder(temporary.path);
  folder.WriteWhole("pond", "water");

  CHECK_FALSE(folder.WriteWhole("pond/fish", "gold"));
  CHECK(log.TakeErrors().find("Could not write") == 0);
  CHECK(folder.Read("pond") == "water");
}

TEST_CASE("many write the same file at once, and it is always one of theirs, whole") {
  const TestLog log;
  const TemporaryFolder temporary;
  const Folder folder(temporary.path);
  folder.WriteWhole("file", std::string(10000, 'a'));

  std::vector<std::thread> writers;
  for (const char letter : {'b', 'c', 'd', 'e'}) {
    writers.emplace_back([&folder, letter] {
      for (int length = 10000; length < 10020; length++) {
        if (!folder.WriteWhole("file", std::string(length, letter))) std::abort();
      }
    });
  }
  for (int time = 0; time < 200; time++) {
    const std::string text = folder.Read("file").value();
    if (text != std::string(text.size(), text[0]) || text.size() < 10000) FAIL("A torn file");
  }
  for (std::thread& writer : writers) writer.join();
  CHECK(folder.List().size() == 1);
}

TEST_CASE("content comes from the first folder that has it") {
  const TestLog log;
  const TemporaryFolder temporary;
  const Folder made(temporary.path / "made"), drawn(temporary.path / "drawn");
  made.WriteWhole("art/card.png", "made");
  drawn.WriteWhole("art/card.png", "drawn");
  drawn.WriteWhole("art/leaf.png", "drawn");

  const Files files(Folder(temporary.path / "data"), {made, drawn});
  CHECK(files.Read("art/card.png") == "made");
  CHECK(files.Read("art/leaf.png") == "drawn");
  CHECK_FALSE(files.Read("art/weed.png"));
  CHECK(files.List("art", ".png") == std::vector<std::string>{"art/card.png", "art/leaf.png"});
}

TEST_CASE("what arrives while the game runs is there by its name, and replaces nothing") {
  const TemporaryFolder temporary;
  const Folder packaged(temporary.path / "packaged"), arrived(temporary.path / "arrived");
  const auto pictures = [](const std::string& name) {
    return R"({")" + name + R"(": {"file": "pond-1.png", "w": 8, "h": 8, "page": [8, 8]}})";
  };
  packaged.WriteWhole("art/pictures.json", pictures("pond/duck"));
  packaged.WriteWhole("templates/Duck.json", R"({ "name": "Packaged" })");

  TestApp app({packaged});
  Content& content = App::State<Content>();
  CHECK(Picture::Exists("pond/duck"));
  CHECK_FALSE(Picture::Exists("pond/frog"));
  CHECK_FALSE(content.Has<Template>("Frog"));

  arrived.WriteWhole("art/pictures.json", pictures("pond/frog"));
  arrived.WriteWhole("art/pond-1.png", EncodePng(Pixels(8, 8, {0, 1, 0, 1})));
  arrived.WriteWhole("templates/Duck.json", R"({ "name": "Arrived" })");
  arrived.WriteWhole(
      "templates/Frog.json", R"({ "name": "Frog", "Image": { "picture": "pond/frog" } })");
  arrived.WriteWhole("sounds/quack.ogg", "");
  app.files.AddContent(std::make_shared<Folder>(arrived));

  CHECK(content.Get<Template>("Frog").Instantiate().name == "Frog");
  CHECK(content.Get<Template>("Duck").Instantiate().name == "Packaged");
  CHECK(AudioClip::Exists("quack"));
  // Both lists name a file pond-1.png: each picture is cut from its own.
  CHECK(content.Get<Picture>("pond/duck").texture != content.Get<Picture>("pond/frog").texture);
}
