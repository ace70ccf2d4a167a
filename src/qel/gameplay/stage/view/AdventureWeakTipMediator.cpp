#include "qel/gameplay/stage/view/AdventureWeakTipMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Note.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/CheckBox.h"
#include "qel/base/Events.h"
#include "qel/base/TapSound.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

void AdventureWeakTipMediator::enterWithData(const DailyWarning& data) {
  _key = data.key;
  if (data.content.empty()) {
    showVitality();
    mapEvent(EVT_PLAYER_SYNCHRONIZED, &AdventureWeakTipMediator::showVitality);
  } else {
    setRichText("main.content", data.content);
  }
  auto& today = view().child<CheckBox>("main.today");
  today.setOn(isSilentToday(client(), _key));
  keep(today.changed().connect([this](bool on) { _silence = on; }));
  // A cancel button with a text of its own leads to something that helps, so this button looks like the main one.
  view().child<Button>("main.btn_ok").setStyle(data.cancelText.empty() ? Button::Style::Main : Button::Style::Quiet);
  view()
      .child<Button>("main.btn_cancel")
      .setStyle(data.cancelText.empty() ? Button::Style::Quiet : Button::Style::Main);
  if (!data.okText.empty()) setText("main.btn_ok", data.okText);
  if (!data.cancelText.empty()) setText("main.btn_cancel", data.cancelText);
  Note<TapSound>::on(child("main.btn_cancel")).value = {"Se_Click_Close_2"};
  onTap("main.btn_ok", [this] { close(AlertAnswer{AlertResponse::kOK}); });
  onTap("main.btn_cancel", [this] { close(AlertAnswer{AlertResponse::kCancel}); });
}

/// Shows the default warning, that little vitality is left. Its numbers change when the player buys vitality.
void AdventureWeakTipMediator::showVitality() {
  const double weak = world().config().constant("Adventure_VitalityWeak").number();
  const double missing = std::max(weak - static_cast<double>(world().get<Bag>().count(CurrencyIdKind::kVitality)), 0.0);
  setRichText("main.content", "AdventureStage_WeakPrompt1",
              Value::map({{"vitalityWeak", weak}, {"factor", missing * 0.01}, {"percent", missing}}));
}

void AdventureWeakTipMediator::willBeClosed(Payload&) {
  if (_silence) silenceToday(client(), _key);
}

}  // namespace qel
