#pragma once

#include <string>

class CardElement;
class LevelSetup;

// Makes a level of its drawing. docs/levels.md explains how levels are drawn. Throws a sentence
// that names the line when it can't be understood.
LevelSetup ReadDrawing(const std::string& text);

std::string FaceOf(const CardElement& card);  // as drawings say it: "10H"; "": the deal chooses it
