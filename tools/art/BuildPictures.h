#pragma once

#include <filesystem>

// Turns the SVG files of a folder like content/art into the pictures that the game loads. They and
// their list, pictures.json, are all that lies in `output` afterwards; docs/art.md describes them.
// What was drawn before is taken from `cache`.
void BuildPictures(const std::filesystem::path& sources, const std::filesystem::path& output,
    const std::filesystem::path& cache);
