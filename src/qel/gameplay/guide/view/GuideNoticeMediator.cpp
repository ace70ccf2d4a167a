#include "qel/gameplay/guide/view/GuideNoticeMediator.h"

#include "common/Number.h"
#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "qel/battle/extensions/PrologueBattle.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/guide/api.h"
#include "qel/launch/api.h"
#include "qel/launch/login/LoginSystem.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "timesharding/TaskBuilder.h"

namespace qel {

namespace {

// The key in local storage for whether the prologue was played on this device.
constexpr const char* kSeen = "prologueSeen";
// The place where the prologue's battle is fought.
constexpr const char* kPlace = "feixu";
constexpr const char* kMusic = "Mus_XZ_1";
// Milliseconds that painting may take in each frame.
constexpr double kFrameBudget = 30;
// Seconds for which the text on the screen stays after everything has been painted.
constexpr float kReading = 2;

}  // namespace

bool wantsPrologue(Client& client) {
  return !client.storage().boolean(kSeen) && !client.get<StoryDirector>().getStoryAgent().isOff() &&
         client.get<LoginSystem>().lastAccount().empty();
}

void GuideNoticeMediator::enterLogin(Client& client) {
  client.storage().set(kSeen, true);
  client.switchScene("launchScene", Route::to(kLoginView));
}

/// Leaves the prologue. Its story may have begun already, and is stopped, so that it doesn't go on at the login.
void GuideNoticeMediator::skip() {
  _skipped = true;
  get<StoryDirector>().getStoryAgent().stop();
  enterLogin(client());
}

void GuideNoticeMediator::enterWithData() {
  onTap("btn_skip", [this] { skip(); });
  setText("main.progress", "0%");
}

void GuideNoticeMediator::didFinishLaunching() {
  _painting = TaskBuilder::buildSequencialTask(kFrameBudget, [this](TaskBuilder& work) {
    work.DO_ACTION([this] { Backdrop::prepare(client().stage(), kPlace, Backdrop::View::Battle); });
    for (const char* hero : {"H001", "H002", "H016", "H017", "H028", "H055", "H228", "M007", "M008"})
      work.DO_ACTION([hero] { Figure figure(hero); });
  });
  Task::Listener listener;
  listener.onProgress = [this](Task&, double progress) {
    setText("main.progress", numberText(floorFixed(progress * 100)) + "%");
  };
  listener.onCompleted = [this](Task&) { after(kReading, [this] { begin(); }); };
  listener.onAbort = [this](Task&) { enterLogin(client()); };
  _painting->setTaskListener(std::move(listener));
  _painting->start(client().stage().scheduler());
}

void GuideNoticeMediator::begin() {
  if (_skipped) return;
  // Between the story and the fight only the background is seen.
  for (const char* path : {"prompter", "main"}) child(path).setVisible(false);
  get<Audio>().playMusic(kMusic);
  get<StoryDirector>().getStoryAgent().play(
      {"xuzhang_01_01"}, bind([this](StoryContext*) {
        BattlePlay play{.records = std::make_shared<const BattleRecorder>(prologueBattle()), .player = "player1"};
        play.options = {.place = kPlace, .music = kMusic, .title = text("Prologue_Title"), .rivalEnergy = false};
        for (BattleButton* button : {&play.options.pauseButton, &play.options.speedButton}) button->shown = false;
        const auto ended = [&client = client()] { enterLogin(client); };
        play.opened = [&client = client(), ended](BattleScreen& battle) { followGuide(client, battle, ended); };
        play.seen = [ended](const BattleEnd&) { ended(); };
        playBattle(client(), std::move(play));
      }));
}

}  // namespace qel
