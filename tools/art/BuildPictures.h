#pragma once

#include <filesystem>

// Turns the SVG files of a folder like content/art into the pictures that the game loads, and lists
// them in pictures.json; docs/art.md describes both. What was drawn before is taken from `cache`.
void BuildPictures(const std::filesystem::path& sources, const std::filesystem::path& output,
    const std::filesystem::path& cache);
