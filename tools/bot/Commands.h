#pragma once

#include <map>
#include <string>
#include <vector>

// "play t1_b20 --runs 3" has the word t1_b20, and the option runs.
struct Arguments {
  std::vector<std::string> words;
  std::map<std::string, std::string> options;

  std::string Text(const std::string& option, const std::string& otherwise) const {
    const auto place = options.find(option);
    return place == options.end() ? otherwise : place->second;
  }
  int Number(const std::string& option, int otherwise) const {
    const auto place = options.find(option);
    return place == options.end() ? otherwise : std::stoi(place->second);
  }
};

// The commands of the program `bot`. They return what the program does.
int Play(const Arguments& arguments);
int Grade(const Arguments& arguments);
int Check(const Arguments& arguments);
int Rates(const Arguments& arguments);
int Orders(const Arguments& arguments);
int Explore(const Arguments& arguments);
int Find(const Arguments& arguments);
int Speed(const Arguments& arguments);
