#pragma once

struct Options;

// Plays unseen, by game time and as fast as the machine can, and saves what is on the screen at
// each of the options' seconds. Returns the program's exit code.
int TakePictures(const Options& options);
