#pragma once

#include <string>
#include <vector>

// What is wrong with the story of the running App: dialogues that name people, pictures or texts
// which are not there, ways on which something gets lost, tasks that nobody announces. Also which
// texts are missing elsewhere.
std::vector<std::string> CheckStory();

// What the dialogues say and a language doesn't, or no longer: for each language its file, and the
// lines as they belong there. They are in English, for who translates them.
std::string MissingLines();
