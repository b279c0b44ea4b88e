#pragma once

#include <algorithm>
#include <filesystem>
#include <functional>
#include <limits>
#include <map>
#include <stdexcept>
#include <string>

#include "TemporaryFolder.h"
#include "TestApp.h"
#include "engine/Scenes.h"
#include "framework/BuildKind.h"
#include "game/MinigameManager.h"
#include "mechanics/BoosterManager.h"
#include "player/CurrencyManager.h"
#include "player/PlayerDataManager.h"
#include "screens/StateMachineManager.h"
#include "screens/UIConnectedState.h"
#include "server/GameServer.h"
#include "server/Subject.h"
#include "solo/SoloServer.h"
#include "story/EpisodeConfig.h"
#include "story/NotebookManager.h"

// Content files that a test adds, or puts in the place of the real ones. Game and server read them.
class TestContent {
 public:
  using Texts = std::map<std::string, std::string>;  // by file: "levels/pond.json"

  explicit TestContent(const Texts& texts) {
    if (texts.empty()) return;
    for (const auto& [file, text] : texts) {
      Folder(own.path).WriteWhole(file, text);
      Folder(all.path).WriteWhole(file, text);
    }
    LinkMissing(project, all.path);
    server = all.path;
  }

  std::vector<Folder> ForGame() const { return {own.path, project, Folder(MADE_CONTENT_FOLDER)}; }

 private:
  static void LinkMissing(const std::filesystem::path& from, const std::filesystem::path& to) {
    for (const auto& file : std::filesystem::directory_iterator(from)) {
      const std::filesystem::path place = to / file.path().filename();
      if (!exists(place)) {
        create_symlink(file.path(), place);
      } else if (is_directory(place)) {
        LinkMissing(file.path(), place);
      }
    }
  }

  const std::filesystem::path project = PROJECT_FOLDER "/content";
  TemporaryFolder own, all;

 public:
  std::filesystem::path server = project;
};

// The whole game with its server, as soon as the player sees the garden.
class Garden {
  TestContent content;

 public:
  using Texts = TestContent::Texts;

  explicit Garden(const Texts& texts = {})
      : content(texts), server(content.server), app(content.ForGame()) {
    server.OpenGarden();
  }

  SoloServer server;
  TestApp app;
};

// The same game as its program runs it: it can start anew, and finds what it has saved.
class GardenLoop {
  TestContent content;

 public:
  explicit GardenLoop(const TestContent::Texts& texts = {}, bool isPlayerNew = false)
      : content(texts), server(content.server), loop([this, isPlayerNew](Legacy legacy) {
          server.isPlayerNew = isPlayerNew;
          auto app = std::make_unique<App>(
              Files(server.PlayerFolder(), content.ForGame()), std::move(legacy));
          server.OpenGarden();
          return app;
        }) {}

  void Restart() {  // also after the player has quit
    loop.app().quits = false;
    loop.app().Restart();
    loop.Advance(1 / 60.0);
  }
  void Play(double seconds) {
    for (; seconds > 0; seconds -= 1 / 60.0) loop.Advance(1 / 60.0);
  }

  static std::string Place() { return std::string(Screen().GetType().name); }
  static UILayoutState& Screen() {
    return dynamic_cast<UILayoutState&>(*TheScreens().currentState());
  }

  SoloServer server;
  AppLoop loop;
};

// The same from its first moment on: the player sits in front of the loading screen.
struct GameStart {
  void Play(double seconds) {
    for (; seconds > 0; seconds -= frame) loop.Advance(frame);
  }

  static constexpr double frame = 0.05;
  SoloServer server{PROJECT_FOLDER "/content"};
  AppLoop loop{[this](Legacy legacy) {
    const Files files(
        server.PlayerFolder(), {Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
    auto app = std::make_unique<App>(files, std::move(legacy));
    server.Serve();
    App::State<Scenes>().Load("Initial");
    return app;
  }};
};

// From now on the server fails at a request when `fails` says so. Each kind of request has its own
// copy of it. Keep what is returned for as long as the server answers.
[[nodiscard]] inline std::map<int, Answer> LetFail(
    GameServer& server, const std::function<bool(const Turn& turn)>& fails) {
  std::map<int, Answer> moody;
  for (auto& [code, answer] : server.answers) {
    const auto call = [fails, well = answer->call](Turn& turn, const Message& request) {
      if (fails(turn)) throw std::runtime_error("The server has a bad moment");
      return well(turn, request);
    };
    answer = &moody.emplace(code, Answer{code, answer->books, call}).first->second;
  }
  return moody;
}

// While there is one, the game is what players get, not what developers do: whoever taps wildly
// won't find the way to their tools, and the server's statistics are told.
struct PlayersBuild {
  PlayersBuild() { isDebugBuild = false; }
  ~PlayersBuild() { isDebugBuild = true; }
};

inline int Coins() { return Manager::Get<CurrencyManager>()->coinsAmount; }

inline bool CanPayForTask() {
  const NotebookManager& notebook = *Manager::Get<NotebookManager>();
  return std::ranges::any_of(notebook.avaliableTasks, [&](const std::string& id) {
    const Ref<TaskConfig> task = notebook.currentEpisodeConfig->FindTask(id);
    return task && !TaskConfig::IsOpening(id) &&
           Manager::Get<CurrencyManager>()->GaveEnoughStars(task->Price());
  });
}

// ---- Makes the player who a test needs, also for the server

inline void OwnCoins(int coins) {
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  currency.AddCurrency(coins - currency.coinsAmount);
}

inline void OwnBoosters(const std::string& id, int count) {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  boosters.AddBoosterAndSave(id, count - boosters.GetBoosterCount(id));
}

inline void WinLevels(int count) {
  TheLevel().levelProgress = count;
  Manager::Get<PlayerDataManager>()->SaveMinigameProgress(count);
}

// Today's present, the free turns of the wheel of fortune, and the present mission, which has just
// ended. No competition begins either: nothing opens by itself any more.
inline void TakePresents(SoloServer& server) {
  server.server().LetHappen(1, [](Turn& turn) {
    constexpr double day = 24 * 60 * 60;
    turn.player.set_lastdailydeal(static_cast<int32_t>(turn.now / day));
    turn.player.mutable_wheel()->set_spunat(1000);
    turn.player.mutable_league()->set_lastend(std::numeric_limits<double>::infinity());
    turn.player.mutable_missions()->set_endsat(turn.now);
  });
}

// The server's offers have just ended.
inline void EndOffers(SoloServer& server) {
  server.server().LetHappen(1, [](Turn& turn) {
    for (const auto& offer : turn.content.settings.offers().offers()) {
      auto& ended = *turn.player.mutable_offers()->add_running();
      ended.set_name(offer.shown().name());
      ended.set_endsat(turn.now);
    }
  });
}
