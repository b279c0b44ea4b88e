#pragma once

#include <functional>
#include <memory>
#include <span>
#include <type_traits>
#include <vector>

#include "server/Turn.h"

// One message that players send, and the function that answers it:
//
//   messages::PlayerStarsResponse AddStars(Turn&, const messages::PlayerStarsRequest& request);
//   messages::ModelResponse SendModel(const Turn&, const messages::ModelRequest&);
//
//   const Subject subjects::balances = {.answers = {To(AddStars), To(SendModel), …}};
//
// A function that takes a const Turn only reads. The others may book something, so the server keeps
// their answers for a game that asks once more. One that returns nothing is for notifications, or
// for requests whose answer the game doesn't look at.
struct Answer {
  int code;
  bool books;
  std::function<std::unique_ptr<Message>(Turn& turn, const Message& request)> call;
};

template <class Reply, class AnyTurn, class Request>
Answer To(Reply (*answer)(AnyTurn&, const Request&)) {
  return {CodeOf<Request>(), !std::is_const_v<AnyTurn>,
      [answer](Turn& turn, const Message& request) -> std::unique_ptr<Message> {
        const auto& typed = static_cast<const Request&>(request);
        if constexpr (std::is_void_v<Reply>) {
          answer(turn, typed);
          return nullptr;
        } else {
          return std::make_unique<Reply>(answer(turn, typed));
        }
      }};
}

// A part of the game as its server knows it. Each has a file in subjects/, a record in
// Records.proto where it has something to remember, and its settings in content/server.json.
struct Subject {
  std::vector<Answer> answers;

  // Moments besides requests, each for one player.
  void (*tellAtStart)(Turn& turn, messages::InitResponse& progress) = nullptr;
  void (*gameHasStarted)(Turn& turn) = nullptr;  // from now on the game understands pushes
  void (*timeHasPassed)(Turn& turn) = nullptr;   // about once a second while it runs
};

namespace subjects {

extern const Subject start, balances, levels, story, watering, gifts, dailyDeal, wheel, shop,
    offers, leagues, missions, surveys, signIn, partnerSurvey;

}  // namespace subjects

std::span<const Subject* const> AllSubjects();  // in the order in which they speak
