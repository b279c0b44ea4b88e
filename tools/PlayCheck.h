#pragma once

// Plays with the content: wins a level, reads all dialogues and opens all screens. False when
// something went wrong on the way; the log says what.
bool CheckByPlaying();
