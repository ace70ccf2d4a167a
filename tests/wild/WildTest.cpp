#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <deque>
#include <iostream>
#include <random>
#include <set>

#include "app/Tour.h"
#include "common/Log.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"
#include "qel/launch/api.h"
#include "support/Setting.h"
#include "support/SourceFolder.h"
#include "views/Moments.h"
#include "views/WantedViews.h"
#include "wild/Fingers.h"
#include "wild/Meanwhile.h"

/// Wild players look at one view after another, with three fingers at a time. Meanwhile days pass, letters come, the
/// line breaks, the server starts anew. The game has to survive all that, and to go on.
///
/// Environment variables: QEL_SEED=7 chooses the player, QEL_VIEW=bagView,ShopMainView the views, with
/// QEL_MINUTES=60 one player follows another for an hour, and QEL_DIARY=1 prints all that happens. A crash or an
/// exception tells the player, the view and what has happened last.
namespace qel {
namespace {

/// The player's present visit to a view, and what has happened last.
class Diary {
 public:
  void beginVisit(const std::string& visit) { note(_visit = visit); }
  void note(const std::string& line) {
    constexpr std::size_t kEnough = 60;
    if (_isPrinted) std::cout << line << std::endl;
    _lines.push_back(line);
    if (_lines.size() > kEnough) _lines.pop_front();
  }
  std::string text() const {
    std::string text = _visit + ", after this:\n";
    for (const std::string& line : _lines) text += "  " + line + "\n";
    return text;
  }

 private:
  const bool _isPrinted = setting("QEL_DIARY", 0) != 0;
  std::string _visit;
  std::deque<std::string> _lines;
} diary;

void tellAfterCrash() { std::fputs(diary.text().c_str(), stderr); }

/// Only programs with sanitizers have this function.
extern "C" void __sanitizer_set_death_callback(void (*)()) __attribute__((weak));

void tellCrashes() {
  const auto onSignal = [](int signal) {
    tellAfterCrash();
    std::signal(signal, SIG_DFL);
    std::raise(signal);
  };
  std::signal(SIGABRT, onSignal);
  if (__sanitizer_set_death_callback) return __sanitizer_set_death_callback(tellAfterCrash);
  for (const int signal : {SIGSEGV, SIGBUS, SIGFPE}) std::signal(signal, onSignal);
}

class WildPlayer {
 public:
  explicit WildPlayer(std::size_t seed)
      : _seed(seed), _random(seed), _fingers(_random, [this](const std::string& touch) { note(touch); }) {
    begin();
  }

  /// Each player goes on where the one before has ended. In time every view sees every event.
  void visitViews() {
    constexpr std::size_t kVisits = 100;
    // These lead to the login, where nobody has played yet.
    const std::set<std::string> before{kGameUpdateView.name, kGuideNoticeView.name, kLoginView.name,
                                       kServerListView.name};
    std::vector<std::string> views;
    for (const ViewInfo* info : wantedViews(_game->ann->client()))
      if (!before.contains(info->name)) views.push_back(info->name);
    std::shuffle(views.begin(), views.end(), std::mt19937());
    for (std::size_t i = _seed * kVisits; i < (_seed + 1) * kVisits; ++i) {
      const std::string& view = views[i % views.size()];
      // Each round begins with another event.
      const auto& event = meanwhile::kEvents[(i + i / views.size()) % std::size(meanwhile::kEvents)];
      attempt(view + ", " + event.name, [&] { visit(view, event); });
      if (event.endsMuch) begin();
    }
  }

  /// Fights and games last longer than a visit, and more happens meanwhile.
  void playModes() {
    constexpr std::size_t kModes = 3, kLong = 8;
    const std::string folder = QEL_SOURCE_FOLDER "/tests/modes/";
    std::vector<std::string> tours = listFolder(folder);
    std::erase_if(tours, [](const std::string& file) { return !file.ends_with(".json"); });
    for (std::size_t i = _seed * kModes; i < (_seed + 1) * kModes; ++i) {
      const std::string& mode = tours[i % tours.size()];
      begin();
      attempt(mode, [&] {
        // Posters come up by themselves at home, one after another.
        constexpr int kMost = 9;
        for (int i = 0; i < kMost && _game->ann->viewName() != "homeView"; ++i) endWhatCovers();
        try {
          _game->ann->tour(folder + mode);
        } catch (const TourError&) {
          // It isn't made for somebody who has everything, so a step may fail.
        }
        for (std::size_t events = 0; events < kLong; ++events) {
          comeBackIn();
          playWhile(meanwhile::kEvents[static_cast<std::size_t>(_random.random(std::size(meanwhile::kEvents))) - 1]);
        }
        expectOwnGoods();
      });
    }
  }

 private:
  void begin() {
    // The next game uses the same file.
    _game.reset();
    _game = std::make_unique<meanwhile::Game>(_random);
  }

  /// A fault ends neither the test nor the player.
  void attempt(const std::string& what, const std::function<void()>& deed) {
    diary.beginVisit("Player " + std::to_string(_seed) + " in " + what);
    try {
      deed();
    } catch (const std::exception& error) {
      ADD_FAILURE() << error.what() << "\n" << diary.text();
      begin();
    }
  }

  void visit(const std::string& view, const meanwhile::Event& event) {
    endWhatCovers();
    TestClient& ann = *_game->ann;
    // Its sample shows a fight without a rival.
    static const moments::Moment kLiveFight = moments::ofMatch(kRtpvpBattleView.name);
    const moments::Moment* moment = view == kRtpvpBattleView.name ? &kLiveFight : moments::find(view);
    try {
      moments::open(ann, ann.client().views().require(view), moment);
      // Games begin behind their rules.
      if (ann.viewName() == kMiniGameRuleView.name && view != kMiniGameRuleView.name) ann.tap("main.btn_begin");
    } catch (const StuckPlayer&) {
      // The situation that the view needs doesn't come, because of what has happened before.
      if (moment) return;
      throw;
    }
    playWhile(event);
    if (moment && moment->leave) moment->leave(ann);
    expectOwnGoods();
  }

  /// After all that has happened, Ann still sees what she has.
  void expectOwnGoods() {
    endWhatCovers();
    TestClient& ann = *_game->ann;
    ann.hand().waitFor([&] { return lineOf(ann) == GameLink::State::Open; }, "the line");
    ann.run(1).hand().waitUntilStill();
    const Bag &seen = ann.client().world().get<Bag>(), &owned = ann.player().world().get<Bag>();
    for (const std::string& id : testConfig().getKeysOfTable("Item"))
      if (seen.count(id) != owned.count(id))
        ADD_FAILURE() << seen.count(id) << " " << id << " for " << owned.count(id) << "\n" << diary.text();
  }

  void playWhile(const meanwhile::Event& event) {
    play(30);
    note(_game->ann->viewName() + ": " + event.name);
    event.happens(*_game);
    play(50);
    note("all is as usual again");
    _game->repair();
    play(20);
    _fingers.lift(_game->stage());
  }

  static GameLink::State lineOf(TestClient& client) { return client.client().gameServer().link().state(); }

  /// The fingers, or an alert, may have found the way out of the game.
  void comeBackIn() {
    if (lineOf(*_game->ann) == GameLink::State::Closed) _game->playWith(_game->anotherClient());
  }

  void endWhatCovers() {
    while (QelPopupViewMediator* alert = _game->ann->client().alerts().top()) alert->close();
    _game->ann->run(0.5);
    comeBackIn();
    Client& client = _game->ann->client();
    client.get<StoryDirector>().getStoryAgent().stop();
    client.get<StoryDirector>().getGuideAgent().stop();
    client.scene().popups().closeAllPopups();
    _game->ann->run(0.5);
  }

  void play(int frames) {
    for (; frames > 0; --frames, ++_frame) {
      _fingers.play(_game->stage());
      _game->ann->step();
    }
  }
  void note(const std::string& what) { diary.note(std::to_string(_frame) + " " + what); }

  const std::size_t _seed;
  GeneralRandom _random;
  std::unique_ptr<meanwhile::Game> _game;
  Fingers _fingers;
  int _frame = 0;
};

/// Lets one player after another do this, for as long as the environment says.
void letThemPlay(void (WildPlayer::*deed)()) {
  // The server goes on after an exception, and calls it an error.
  Log::setSink([](LogLevel level, std::string_view, std::string_view line) {
    if (level >= LogLevel::Error) ADD_FAILURE() << line << "\n" << diary.text();
  });
  tellCrashes();
  const std::chrono::duration<double> time(60 * setting("QEL_MINUTES", 0));
  const auto begun = std::chrono::steady_clock::now();
  auto seed = static_cast<std::size_t>(setting("QEL_SEED", 1));
  do (WildPlayer(seed++).*deed)();
  while (std::chrono::steady_clock::now() - begun < time);
  Log::setSink({});
}

TEST(WildPlayers, GoOnInEachView) { letThemPlay(&WildPlayer::visitViews); }
TEST(WildPlayers, GoOnInFightsAndGames) { letThemPlay(&WildPlayer::playModes); }

}  // namespace
}  // namespace qel
