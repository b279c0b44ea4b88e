/*
 * Tests the picture builder from drawing to pixels. Art writes small SVG files into a temporary
 * folder, builds them, and puts a picture back on its page from the atlas and the list in
 * pictures.json. Page reads the list that the last successful Build loaded, so Build comes before
 * it. The pages come out at two pixels per SVG unit, which the expected coordinates rely on.
 */
#include "BuildPictures.h"

#include <doctest/doctest.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "Image.h"
#include "TemporaryFolder.h"

namespace {

// A small art folder and what the builder makes of it.
struct Art {
  // A second drawing of the same name replaces the first. The stream is a temporary, so the file
  // is closed before Build reads it.
  void Draw(const std::string& name, const std::string& attributes, const std::string& shapes) {
    const std::filesystem::path file = folder.path / "art" / (name + ".svg");
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << "<svg xmlns=\"http://www.w3.org/2000/svg\" " << attributes << ">"
                        << shapes << "</svg>";
  }

  void Build() {
    BuildPictures(folder.path / "art", folder.path / "built", folder.path / "cache");
    pictures = nlohmann::json::parse(std::ifstream(folder.path / "built/pictures.json"));
  }

  // The picture on its whole page, put together as docs/art.md tells.
  Image Page(const std::string& name) const {
    // Copies the w by h piece at x, y of the atlas to offset on the page; the cut margins stay as
    // the new Image has them.
    const nlohmann::json& picture = pictures.at(name);
    const Image file = LoadPng(folder.path / "built" / picture["file"].get<std::string>());
    Image page(picture["page"][0], picture["page"][1]);
    for (int y = 0; y < picture["h"]; ++y)
      for (int x = 0; x < picture["w"]; ++x)
        page.At(picture["offset"][0].get<int>() + x, picture["offset"][1].get<int>() + y) =
            file.At(picture["x"].get<int>() + x, picture["y"].get<int>() + y);
    return page;
  }

  TemporaryFolder folder;
  nlohmann::json pictures;
};

constexpr uint32_t red = 0xff0000ff, blue = 0xffff0000;  // alpha, blue, green, red

}  // namespace

TEST_CASE("a picture lies on its page where it was drawn") {
  Art art;
  art.Draw("cards/dot", R"(viewBox="-10 0 40 30" width="40" height="30" data-pivot="0 30")",
      R"(<rect x="10" y="5" width="6" height="4" fill="#f00"/>)");
  art.Build();

  const Image page = art.Page("cards/dot");
  CHECK(page.width == 80);
  CHECK(page.height == 60);
  // The viewBox begins at -10, so the left edge lies at (10 + 10) * 2 = 40 and the top at 5 * 2 =
  // 10. With 12 by 8 pixels, the last red one is (51, 17).
  CHECK(page.At(40, 10) == red);
  CHECK(page.At(51, 17) == red);
  CHECK(page.At(39, 10) == 0);
  CHECK(page.At(52, 17) == 0);
  // Shares of the page, with y counted from the bottom: (0 + 10) / 40 = 0.25, and 30 of 30 down is
  // 0.
  CHECK(art.pictures["cards/dot"]["pivot"] == nlohmann::json({0.25, 0}));
  CHECK(art.pictures["cards/dot"]["w"] < 20);  // the empty margins take no room
}

TEST_CASE("layers laid on each other make the whole figure") {
  Art art;
  art.Draw("people/doll", R"(viewBox="0 0 20 20" width="20" height="20")",
      R"(<rect x="4" y="10" width="12" height="10" fill="#f00"/>)"
      R"(<g id="hat" data-pivot="10 5"><rect x="6" y="2" width="8" height="12" fill="#00f"/></g>)"
      R"(<g id="cap" display="none"><rect width="20" height="20" fill="#f00"/></g>)");
  art.Build();

  const nlohmann::json& doll = art.pictures["people/doll"];
  CHECK(doll["layers"] ==
        nlohmann::json({"people/doll#still", "people/doll#hat", "people/doll#cap"}));
  CHECK(art.pictures["people/doll#hat"]["pivot"] == nlohmann::json({0.5, 0.75}));
  // The hidden cap still gets a layer, but the whole figure compared below is without it.
  CHECK(art.pictures["people/doll#cap"]["hidden"] == true);

  Image layered = art.Page("people/doll#still");
  const Image hat = art.Page("people/doll#hat");
  // Plain replacing is enough, because the edges of the hat fall on whole pixels and leave nothing
  // half transparent to blend.
  for (size_t i = 0; i < hat.pixels.size(); ++i)
    if (hat.pixels[i]) layered.pixels[i] = hat.pixels[i];
  CHECK(layered.pixels == art.Page("people/doll").pixels);
}

TEST_CASE("neighbours in an atlas never shine into each other") {
  Art art;
  for (const char* name : {"ui/a", "ui/b", "ui/c", "ui/d"})
    art.Draw(name, R"(viewBox="0 0 8 8" width="8" height="8" data-slice="2 2 2 2")",
        name[3] % 2 ? R"(<rect x="-9" y="-9" width="26" height="26" fill="#f00"/>)"
                    : R"(<rect x="-9" y="-9" width="26" height="26" fill="#00f"/>)");
  art.Build();

  for (const auto& [name, picture] : art.pictures.items()) {
    CAPTURE(name);
    const Image file = LoadPng(art.folder.path / "built" / picture["file"].get<std::string>());
    const int x = picture["x"], y = picture["y"], w = picture["w"], h = picture["h"];
    // name[3] is the letter after "ui/": a is 97, odd and red; b is 98, even and blue.
    const uint32_t colour = name[3] % 2 ? red : blue;
    // Each probe lies two pixels outside the picture, so its own colour must go on at least that
    // far around it.
    for (const auto& [column, row] : {std::pair(x - 2, y - 2), {x + w + 1, y}, {x, y + h + 1}})
      CHECK(file.At(column, row) == colour);
  }
}

TEST_CASE("a changed drawing shows at the next build, a broken one stops it by name") {
  Art art;
  const std::string page = R"(viewBox="0 0 8 8" width="8" height="8")";
  art.Draw("icons/sun", page, R"(<rect width="8" height="8" fill="#f00"/>)");
  art.Build();
  art.Draw("icons/sun", page, R"(<rect width="8" height="8" fill="#00f"/>)");
  art.Build();
  CHECK(art.Page("icons/sun").At(8, 8) == blue);

  art.Draw("icons/moon", page, "<rect");
  CHECK_THROWS_WITH(art.Build(), doctest::Contains("icons/moon"));
  art.Draw("icons/moon", page, R"(<rect width="0" height="8"/>)");
  CHECK_THROWS_WITH(art.Build(), "icons/moon shows nothing");
  // The raw string needs the delimiter "-", because the text itself contains a closing bracket
  // followed by a quote.
  art.Draw("icons/moon", page, R"-(<rect width="8" height="8" filter="url(#lit-m)"/>)-");
  CHECK_THROWS_WITH(art.Build(), doctest::Contains("icons/moon.svg lacks lit-m"));
}

TEST_CASE("who has read the list finds its pictures, also after the next builds") {
  Art art;
  art.Draw("cards/hA", R"(viewBox="0 0 8 8" width="8" height="8")",
      R"(<rect width="8" height="8" fill="#f00"/>)");
  art.Build();
  const nlohmann::json read = art.pictures;

  art.Draw("cards/fool", R"(viewBox="0 0 8 80" width="8" height="80")",
      R"(<rect width="8" height="80" fill="#00f"/>)");
  art.Build();
  // Built twice, so that the file named in the old list has to outlast more than one later build.
  art.Build();
  CHECK(art.pictures != read);
  art.pictures = read;
  CHECK(art.Page("cards/hA").At(8, 8) == red);
}
