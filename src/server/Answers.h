#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <type_traits>

#include "protocol/Messages.h"
#include "server/Records.pb.h"

class GameContent;

// What an answer may depend on besides the player and the request.
struct World {
  const GameContent& content;
  double now;              // seconds since 1970
  std::string appVersion;  // of the player's game
};

// One message that players send, and the function that answers it:
//
//   messages::PlayerStarsResponse AddStars(
//       records::Account& player, const messages::PlayerStarsRequest& request, const World& world);
//
//   static const Answer answers[] = {To(AddStars), …};
//
// What the function changes in the account is stored before its answer leaves. A notification's
// function returns nothing.
struct Answer {
  int code;
  std::function<std::unique_ptr<Message>(
      records::Account& player, const Message& request, const World& world)>
      call;
};

template <class Reply, class Request>
Answer To(Reply (*answer)(records::Account&, const Request&, const World&)) {
  return {CodeOf<Request>(),
      [answer](records::Account& player, const Message& request,
          const World& world) -> std::unique_ptr<Message> {
        const auto& typed = static_cast<const Request&>(request);
        if constexpr (std::is_void_v<Reply>) {
          answer(player, typed, world);
          return nullptr;
        } else {
          return std::make_unique<Reply>(answer(player, typed, world));
        }
      }};
}

// A balance stays a balance: never below 0, never beyond what a message can say.
int32_t AddTo(int32_t balance, int32_t delta);

// How many the player has of a booster, to be read or changed.
messages::BoosterCnt& BoosterOf(records::Account& player, messages::Booster id);

std::span<const Answer> PlayerAnswers();  // the player's balances and the start of a session
std::span<const Answer> LevelAnswers();   // entering and finishing levels, and what helps there
std::span<const Answer> GardenAnswers();  // the story, the garden and its watering can
std::span<const Answer> OtherAnswers();   // what this server has no game for
