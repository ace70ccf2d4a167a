#include "qel/gameplay/stage/view/HeroPresentWidget.h"

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "protocol/stage.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/model/HeroPresents.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/stage/service/StageService.h"

namespace qel {

HeroPresentWidget::HeroPresentWidget(Client& client, Node& view) : BaseWidget(client, view) {
  onTap(view, [this] { onClickView(); });
  redPoint(view, [this] { return HeroPresents(world()).hasRedPoint(_id); });
}

void HeroPresentWidget::updateView(bool isMainStage) {
  const HeroPresents presents(world());
  if (const std::string current = presents.current(); !current.empty() && current != _id) {
    _id = current;
    auto& button = static_cast<Button&>(view());
    button.setPicture(Pictures::icon(presents.getConfig(_id)["enterPic"].view(), 52));
    button.setText(text(presents.getConfig(_id)["Entranceicon"].view()));
  }
  setVisible(isMainStage && canShow());
}

bool HeroPresentWidget::canShow() const {
  const HeroPresents presents(world());
  return !_id.empty() && !presents.isReceived(_id) &&
         SystemKeeper(world()).isUnlock(presents.getConfig(_id)["unlock"].view()).unlocked;
}

void HeroPresentWidget::onClickView() { popup(kStageHeroPresentView); }

// --- the popup

void StageHeroPresentMediator::enterWithData() {
  const HeroPresents presents(world());
  const std::string id = presents.current();
  if (id.empty()) return after(0, [this] { close(); });
  const Value& config = presents.getConfig(id);
  const std::string hero = config["Hero"].text();
  const Value& base = world().config().getRecordById("HeroBase", hero);
  child("main.figure").add(std::make_unique<Figure>(hero, 1.2f)).setTouchable(false);
  setText("main.words.name", text(base["Name"].view()));
  const BaseStagePoint* point = world().get<Stages>().getPointById(config["Point"].view());
  const bool reached = presents.isReached(id);
  const Value where = Value::map({{"name", point ? world().get<Stages>().pointNumber(*point) : ""}});
  setText("main.words.what", text(reached ? "Stage_HeroPresent_Here" : "Stage_HeroPresent_When", where));
  setText("main.words.btn_get", text(reached ? "Stage_HeroPresent_Get" : "Common_OK"));
  onTap("main.words.btn_get", [this, id, reached] {
    if (!reached) return close();
    get<StageService>().ask(protocol::stage::kGetHeroPresent, Value::map({{"presentId", id}}),
                            bind([this](const Value& data) {
                              popup(kGetRewardView, {.rewards = readFields<Rewards>(data["rewards"])});
                              close();
                            }));
  });
}

}  // namespace qel
