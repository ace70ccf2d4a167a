/*
 * Keeps one button in step with the current hero present: its picture and words, whether it is
 * seen and enabled, and a sign about the point to pass. updateView() stores the present's id in
 * _id. The tip and red point callbacks read _id when they run, so they follow a change of present
 * without being bound again.
 */
#include "qel/gameplay/stage/view/HeroPresentWidget.h"

#include "engine/Note.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "qel/base/TapSound.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/model/HeroPresents.h"

namespace qel {

HeroPresentWidget::HeroPresentWidget(Client& client, Node& view) : BaseWidget(client, view) {
  Note<TapSound>::on(view).value = {"Se_Click_Open_2"};
  onTap(view, [this] { onClickView(); });
  // A refused tap gets the unlock tip instead of the popup, worked out at that moment for the
  // present in _id.
  keep(view.as<Button>().refused().connect([this] { showTip(unlock().tip); }));
  redPoint(view, [this] { return HeroPresents(world()).hasRedPoint(_id); });
}

void HeroPresentWidget::updateView(bool isMainStage) {
  const HeroPresents presents(world());
  auto& button = view().as<Button>();
  // When no present is current, an id found earlier stays, so the checks below still refer to that
  // present.
  if (const std::string current = presents.current(); !current.empty() && current != _id) {
    _id = current;
    button.setPicture(Pictures::icon(presents.getConfig(_id)["enterPic"].view(), 52));
    button.setText(text(presents.getConfig(_id)["Entranceicon"].view()));
  }
  // For a hero that the player already has, the present is hero pieces.
  if (!_id.empty() && world().get<HeroList>().hasHero(presents.getConfig(_id)["Hero"].view())) {
    button.setPicture(Pictures::icon("fragment", 52));
    button.setText(text("Debris_Title"));
  }
  setVisible(isMainStage && canShow());
  button.setEnabled(unlock().unlocked);
  // The sign says which point the player has to pass for the hero, not what unlocks the popup.
  const auto comes =
      SystemKeeper(world()).isConditionReached(Value::map({{"STAGE", presents.getConfig(_id)["Point"].text()}}));
  child("closed").setVisible(!comes);
  setText("closed.words", comes.brief);
}

SystemKeeper::Unlock HeroPresentWidget::unlock() const {
  return SystemKeeper(world()).isUnlock(HeroPresents(world()).getConfig(_id)["unlock"].view());
}

bool HeroPresentWidget::canShow() const {
  const HeroPresents presents(world());
  // The empty id is ruled out first, because both other checks look something up by it.
  return !_id.empty() && !presents.isReceived(_id) &&
         SystemKeeper(world()).canShow(presents.getConfig(_id)["unlock"].view());
}

void HeroPresentWidget::onClickView() { popup(kStageHeroPresentView); }

}  // namespace qel
