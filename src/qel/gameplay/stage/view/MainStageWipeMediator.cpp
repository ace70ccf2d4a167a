#include "qel/gameplay/stage/view/MainStageWipeMediator.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/controller/WipeSums.h"
#include "qel/utils/Audio.h"

namespace qel {

void MainStageWipeMediator::enterWithData(const StageWipe& data) {
  _data = data;
  _point = get<StageSystem>().getPointById(data.pointId);
  if (!_point) return after(0, [this] { close(); });
  for (const char* path : {"main.btn_ok", "main.btn_again"}) child(path).setVisible(false);
  constexpr float kFrame = 244, kRun = 96;
  constexpr std::size_t kShown = 3;
  const auto runs = static_cast<float>(std::clamp<std::size_t>(data.rewardItems.size(), 1, kShown));
  child("main.sum").setVisible(data.rewardItems.size() > kShown);
  setText("main.sum.text", text("Stage_Wipe_Hurry"));
  child("main").setSize({child("main").size().width, kFrame + kRun * runs});
  onTap("main", [this] { _pace = 4; });
  onTap("main.btn_ok", &MainStageWipeMediator::leave);
  onTap("main.btn_again", &MainStageWipeMediator::onClickReWipe);
  mapEvent<StageWipe>(EVT_STAGE_WIPE_SUCC, [this](const StageWipe&) { close(); });  // the opener shows the new one
  showRun(0);
}

void MainStageWipeMediator::showRun(std::size_t run) {
  if (run == _data.rewardItems.size()) return finish();
  auto& list = view().child<ScrollView>("main.runs");
  Node& entry = list.content().add(child("run").clone());
  entry.setVisible(true);
  entry.child<Label>("name").setText(text("Stage_Wipe_Run", Value::map({{"num", run + 1}})));
  const auto exp = _data.rewardPlayerExp / static_cast<std::int64_t>(_data.rewardItems.size());
  entry.child<Label>("exp").setText(text("Stage_Exp", Value::map({{"num", exp}})));
  get<IconFactory>().fill(entry.child("items"), inWipeOrder(world(), _data.rewardItems[run]), {.size = 62});
  qel::adjustLayout(view());
  list.reveal(entry);
  entry.setScale(Vec2{1, 0});
  entry.run(scaleTo(0.2f / _pace, Vec2{1, 1}).eased(Ease::outBack));
  after(0.34f / _pace, [this, run] { showRun(run + 1); });
}

void MainStageWipeMediator::finish() {
  _done = true;
  get<Audio>().play("Se_Alert_New_Reward");
  for (const char* path : {"main.btn_ok", "main.btn_again"}) child(path).setVisible(true);
  setText("main.btn_again", text("Stage_Wipe", Value::map({{"num", _data.wipeTimes}})));
  const WipeTarget& target = _data.wipeTarget;
  child("main.sum").setVisible(!target.id.empty());
  if (!target.id.empty()) {
    const std::string name = world().get<RewardSystem>().getName({.code = target.id});
    setText("main.sum.text", text(target.needCount > 0 ? "Stage_Wipe_TargetOf" : "Stage_Wipe_Target",
                                  Value::map({{"name", name},
                                              {"num", countOf(_data.rewardItems, target.id)},
                                              {"held", get<BagSystem>().getItemCount(target.id)},
                                              {"need", target.needCount}})));
  }
  get<DevelopSystem>().popupPlayerLevelup();
}

void MainStageWipeMediator::onClickReWipe() {
  get<StageSystem>().requestWipe(_data.pointId, _data.wipeTimes, _data.wipeTarget);
}

void MainStageWipeMediator::onTouchMaskLayer() {
  if (_done) return leave();
  _pace = 4;
}

void MainStageWipeMediator::leave() { close(); }

}  // namespace qel
