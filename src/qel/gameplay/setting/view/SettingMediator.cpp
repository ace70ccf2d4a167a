#include "qel/gameplay/setting/view/SettingMediator.h"

#include "config/ConfigReader.h"
#include "engine/Device.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/setting/model/NameChange.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"
#include "qel/gameplay/setting/model/RandomName.h"

namespace qel {

// --- settings

void SettingMediator::enterWithData() {
  const auto bindSwitch = [this](std::string_view path, bool off, void (SettingSystem::*setOff)(bool)) {
    auto& box = view().child<CheckBox>(path);
    box.setOn(!off);
    keep(box.changed().connect([this, setOff](bool on) { (_settings.*setOff)(!on); }));
  };
  bindSwitch("main.music", _settings.isMusicOff(), &SettingSystem::setMusicOff);
  bindSwitch("main.effects", _settings.isSoundEffectOff(), &SettingSystem::setSoundEffectOff);
  bindSwitch("main.sparks", _settings.isTouchEffectOff(), &SettingSystem::setTouchEffectOff);
  onTap("main.btn_tune", [this] {
    _settings.nextBGMusic();
    showTune();
  });
  showTune();

  onTap("main.btn_rename", [this] {
    const auto unlock = SystemKeeper(world()).isUnlock("ChangeName");
    unlock ? popup(kChangeNameView) : showTip(unlock.tip);
  });
  onTap("main.btn_gift", [this] { popup(kCDKeyView); });
  onTap("main.btn_complain", [this] { popup(kFeedbackView); });
  onTap("main.btn_leave", [this] { client().reboot(); });
  redPoint("main.btn_rename", [this] {
    return SystemKeeper(world()).isUnlock("ChangeName") &&
           !get<CustomDataSystem>().has(PrefixType::kGlobal, "ChangeName");
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &SettingMediator::refresh);
  mapEvent(EVT_CHANGEHEADIMG_SUCC, &SettingMediator::showLooks);
  mapEvent(EVT_CHANGEHEBG_SUCC, &SettingMediator::showBackgrounds);
  refresh();
  showLooks();
  showBackgrounds();
}

void SettingMediator::showTune() {
  const std::string name = text("Setting_" + _settings.getCurBGMusicId());
  setText("main.btn_tune", text("Setting_Tune", Value::map({{"name", name}})));
}

void SettingMediator::refresh() {
  const Player& player = world().get<Player>();
  setText("main.name_text", player.getNickName());
  setText("main.seat_text", text("Setting_Seat", Value::map({{"rid", player.getRid()}})));
}

void SettingMediator::showLooks() {
  const Player& player = world().get<Player>();
  const std::string head = player.getHeadId(), frame = player.getHeadFrame();
  Node& own = child("main.head");
  own.removeChildren();
  own.add(get<IconFactory>().createPlayerIcon(head, own.size().width, frame))
      .setPosition(own.size().width / 2, own.size().height / 2);

  const PlayerLooks looks(world());
  child("main.list.heads").removeChildren();
  for (const LookChoice& choice : looks.getShowHeadImgList())
    addChoice("main.list.heads", choice, choice.id, "", choice.id == head,
              [this, id = choice.id] { _settings.requestChangeHeadImg(id); });
  child("main.list.frames").removeChildren();
  for (const LookChoice& choice : looks.getShowHeadFrameList(Device::platform()))
    addChoice("main.list.frames", choice, head, choice.id, choice.id == frame,
              [this, id = choice.id] { _settings.requestChangeHeadFrame(id); });
}

void SettingMediator::showBackgrounds() {
  const PlayerLooks looks(world());
  const std::string current = looks.getBackground();
  child("main.list.backgrounds").removeChildren();
  for (const LookChoice& choice : looks.getBackgroundList()) {
    auto& button = static_cast<Button&>(child("main.list.backgrounds").add(child("place").clone()));
    const Value& row = world().config().getRecordById("HomeBackground", choice.id);
    button.setName(choice.id);
    button.setText(text(row["Name"].text()));
    button.setRank(choice.id == current ? Button::Rank::Plain : Button::Rank::Quiet);
    if (!choice.unlocked) button.setPicture(Pictures::icon("lock", 24));
    onTap(button, [this, choice] {
      if (!choice.unlocked) return showTip(choice.missing);
      _settings.requestChangeBg(choice.id);
    });
  }
}

void SettingMediator::addChoice(std::string_view list, const LookChoice& choice, std::string_view head,
                                std::string_view frame, bool worn, std::function<void()> choose) {
  Node& cell = child(list).add(child("choice").clone());
  cell.setName(choice.id);
  Node& portrait = cell.child("portrait");
  portrait.add(get<IconFactory>().createPlayerIcon(head, portrait.size().width, frame))
      .setPosition(portrait.size().width / 2, portrait.size().height / 2);
  portrait.setGray(!choice.unlocked && frame.empty());  // a frame is all about its colour
  cell.child("lock").setVisible(!choice.unlocked);
  cell.child("worn").setVisible(worn);
  onTap(cell, [this, worn, unlocked = choice.unlocked, missing = choice.missing, choose = std::move(choose)] {
    if (!unlocked) return showTip(missing);
    if (!worn) choose();
  });
}

// --- name

void ChangeNameMediator::onRegister() {
  auto& notes = get<CustomDataSystem>();
  if (notes.has(PrefixType::kGlobal, "ChangeName")) return;
  notes.setValue(PrefixType::kGlobal, "ChangeName", true);
  dispatch(EVT_REDPOINT_REFRESH);
}

void ChangeNameMediator::enterWithData() {
  const NameChange rules(world());
  auto& field = view().child<EditBox>("main.name_input");
  field.setMaxLength(rules.longest());
  field.setText(world().get<Player>().getNickName());
  tellInputLimits(*this, field);
  const std::int64_t price = rules.price();
  child("main.free").setVisible(price == 0);
  child("main.cost").setVisible(price > 0);
  bindWidget<CostWidget>("main.cost.price", {.id = std::string(CurrencyIdKind::kDiamond), .amount = price});
  onTap("main.btn_dice", [this, &field] {
    if (!field.focused()) field.setText(randomName(world()));
  });
  onTap("main.btn_ok", &ChangeNameMediator::onClickOk);
  mapEvent(EVT_CHANGENAME_SUCC, [this](const None&) { close(); });
}

void ChangeNameMediator::onClickOk() {
  const NameChange rules(world());
  const std::string name = view().child<EditBox>("main.name_input").text();
  if (const std::string refused = rules.refusal(name); !refused.empty()) return showTip(text(refused));
  if (get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, rules.price(), Shortage::Tip))
    get<DevelopSystem>().requestChangePlayerName(name);
}

// --- complaints

void FeedbackMediator::enterWithData() {
  onTap("main.btn_ok", [this] {
    const std::string& written = view().child<EditBox>("main.question_input").text();
    if (written.empty()) return showTip(text("Feedback_Empty"));
    get<SettingSystem>().requestBugFeedback(written);
  });
  mapEvent(EVT_BUGFEEDBACK_SUCC, [this](const None&) { close(); });
}

}  // namespace qel
