/*
 * Runs the settings view, from the sound switches to the choice of head, frame and background.
 * enterWithData() connects the controls and draws everything once; after that, events redraw only
 * the part they concern, which is why the name, the looks and the backgrounds have a method each.
 * Choosing a look just sends a request through _settings, and the marks here move when an event
 * leads to a redraw.
 */
#include "qel/gameplay/setting/view/SettingMediator.h"

#include "config/ConfigReader.h"
#include "engine/Device.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/CheckBox.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/gameplay/arena/keys.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"

namespace qel {

void SettingMediator::enterWithData() {
  // The boxes show "on" while SettingSystem speaks of "off", so the value is flipped both ways:
  // music that is off gives an empty box, and ticking it calls setMusicOff(false).
  const auto bindSwitch = [this](std::string_view path, bool off, void (SettingSystem::*setOff)(bool)) {
    auto& box = view().child<CheckBox>(path);
    // Set before the handler is connected, so that filling in the state doesn't call the setter.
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
    if (!unlock) return showTip(unlock.tip);
    popup(kChangeNameView);
  });
  onTap("main.btn_motto", &SettingMediator::onClickMotto);
  onTap("main.btn_gift", [this] { popup(kCDKeyView); });
  onTap("main.btn_complain", [this] { popup(kFeedbackView); });
  onTap("main.btn_leave", [this] { client().reboot(); });
  // The point shows once renaming is unlocked, and lasts until ChangeNameMediator has left its
  // note.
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

/// Edits the motto that others read on the player's card.
void SettingMediator::onClickMotto() {
  // The arena's popup for declarations serves for the motto too. Its callback sends the words only
  // if they were changed.
  const EditDeclaration motto{.content = world().get<Player>().getSlogan(),
                              .maxCount = world().config().constant("Player_SloganLength").asInt()};
  popup(kArenaManifestoTipView, motto, [this](const DeclarationEdited& words) {
    if (words.changed) get<DevelopSystem>().requestChangePlayerSlogan(words.content);
  });
}

void SettingMediator::showTune() {
  // The id becomes part of a text key, so each tune needs an entry of its own: an id "X" is looked
  // up as "Setting_X".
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
  // This method runs again after a change, and without clearing first the icons would pile up.
  own.removeChildren();
  own.add(get<IconFactory>().createPlayerIcon(head, own.size().width, frame))
      .setPosition(own.size().width / 2, own.size().height / 2);

  const PlayerLooks looks(world());
  child("main.list.heads").removeChildren();
  // Heads are shown without a frame, but each frame below is drawn around the head worn now, so a
  // new head means that both lists are rebuilt.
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
  // This is the default when the stored choice can't be used, so the default is then marked as
  // current.
  const std::string current = looks.getBackground();
  child("main.list.backgrounds").removeChildren();
  for (const LookChoice& choice : looks.getBackgroundList()) {
    auto& button = child("main.list.backgrounds").add(child("place").clone()).as<Button>();
    const auto row = world().config().row<"HomeBackground">(choice.id);
    button.setName(choice.id);
    button.setText(text(row["Name"].text()));
    button.setStyle(choice.id == current ? Button::Style::Plain : Button::Style::Quiet);
    if (!choice.unlocked) button.setPicture(Pictures::icon("lock", 24));
    // The choice is copied into the handler, because the list it comes from is gone after the
    // loop.
    onTap(button, [this, choice] {
      if (!choice.unlocked) return showTip(choice.missing);
      _settings.requestChangeBg(choice.id);
    });
  }
}

// Builds one cell for either list. An empty `frame` marks the cell as a head, and `choose` runs
// only for an unlocked choice that isn't worn yet.
void SettingMediator::addChoice(std::string_view list, const LookChoice& choice, std::string_view head,
                                std::string_view frame, bool worn, std::function<void()> choose) {
  Node& cell = child(list).add(child("choice").clone());
  cell.setName(choice.id);
  Node& portrait = cell.child("portrait");
  portrait.add(get<IconFactory>().createPlayerIcon(head, portrait.size().width, frame))
      .setPosition(portrait.size().width / 2, portrait.size().height / 2);
  // A locked frame keeps its colours, because players choose a frame by its colours.
  GameStyle::setClosed(portrait, !choice.unlocked && frame.empty());
  cell.child("lock").setVisible(!choice.unlocked);
  cell.child("worn").setVisible(worn);
  onTap(cell, [this, worn, unlocked = choice.unlocked, missing = choice.missing, choose = std::move(choose)] {
    if (!unlocked) return showTip(missing);
    if (!worn) choose();
  });
}

}  // namespace qel
