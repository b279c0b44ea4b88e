#pragma once

#include <string>
#include <vector>

// What is wrong with the story of the running App: dialogues that name people, pictures or texts
// which are not there, ways on which something gets lost, tasks that nobody announces. Also which
// texts are missing elsewhere.
std::vector<std::string> CheckStory();
