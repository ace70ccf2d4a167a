/*
 * Shows an artifact's souls as a row of panels, with the details of the selected one below, and
 * lets the player activate or reset them. The order of the panels is fixed when the popup opens.
 * After that, taps change `_selected` and events report changed souls, and both lead to refresh,
 * which reads the artifact again and redraws everything that depends on it.
 */
#include "qel/gameplay/artifact/view/ArtifactSoulMediator.h"

#include <algorithm>

#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

using enum ArtifactSoulLockState;

void ArtifactSoulMediator::enterWithData(const OneArtifact& data) {
  _artifactId = data.artifactId;
  if (!get<ArtifactSystem>().getArtifactById(_artifactId) || artifact().getSoulSlotArray().empty())
    return after(0, [this] { close(); });
  // Souls that can be activated come first, and among equals the one that setCurSoulIndex has named.
  const int named = get<ArtifactSystem>().getCurSoulIndex();
  // Four passes add each soul exactly once. If soul 1 is locked, souls 2 and 3 can be unlocked and
  // 3 is named, the order is 3, 2, 1. A named soul that cannot be unlocked still comes after those
  // that can.
  for (const bool open : {true, false})
    for (const bool first : {true, false})
      for (const ArtifactSoul& soul : artifact().getSoulSlotArray())
        if ((soul.lockState == kCanUnlock) == open && (soul.index == named) == first) _order.push_back(soul.id);
  _selected = _order.front();
  setText("main.title", text("ArtifactSoulMainTitle_Text", Value::map({{"name", artifact().getName()}})));
  for (std::size_t i = 0; i < _order.size(); ++i) {
    Node& panel = child("main.souls").add(child("soul").clone());
    // The names count from 1 in the order of `_order`. refresh and onActivated build the same
    // names to find the panels again.
    panel.setVisible(true).setName("soul" + std::to_string(i + 1));
    panel.child<Sprite>("icon").setPicture(
        Pictures::icon(artifact().getSoulSlotById(_order[i])->config["Icon"].view(), 76));
    onTap(panel, [this, i] {
      _selected = _order[i];
      refresh();
    });
  }
  onTap("main.btn_info", [this] { showTip(text("Artifact_Text34")); });
  onTap("main.foot.btn_activate", &ArtifactSoulMediator::onClickActivate);
  // refresh disables the button for a locked soul, so the tip that explains the lock is reached
  // through refused().
  keep(view().child<Button>("main.foot.btn_activate").refused().connect([this] { onClickActivate(); }));
  onTap("main.foot.btn_reset", [this] { popup(kArtifactRsetView, {_artifactId, ArtifactRsetType::kSoul}); });
  mapEvent(EVT_ARTIFACTSOUL_UNLOCK, &ArtifactSoulMediator::onActivated);
  mapEvent(EVT_ARTIFACTSOUL_RSET, &ArtifactSoulMediator::refresh);
  refresh();
}

void ArtifactSoulMediator::refresh() {
  const int active = artifact().getActiveSoulCount(), most = artifact().getSoulCanActiveCount();
  setText("main.count", text("Artifact_Text74", Value::map({{"num", active}, {"max", most}})));
  for (std::size_t i = 0; i < _order.size(); ++i) {
    // Looked up by id, so a panel keeps its soul even when the soul's state has changed since the
    // popup opened.
    const ArtifactSoul& soul = *artifact().getSoulSlotById(_order[i]);
    Node& panel = child("main.souls." + ("soul" + std::to_string(i + 1)));
    panel.child("light").setVisible(soul.lockState == kUnLock);
    panel.child("icon").setGray(soul.lockState != kUnLock);
    panel.child("frame").setVisible(soul.id == _selected);
    panel.child("news").setVisible(soul.lockState == kCanUnlock);
    panel.child<Label>("title").setText(text(soul.config["Name"].view()));
  }
  const ArtifactSoul& soul = selected();
  setText("main.name", text(soul.config["Name"].view()));
  setText("main.desc", text(soul.config["Desc"].view()));
  // The effect is described at level 1. A skill without descriptions leaves the line blank.
  const auto effects = world().get<PrototypeFactory>().getSkillPrototype(soul.config["Skill"].view()).getEffectDescs(1);
  setText("main.effect", effects.empty() ? std::string() : effects.front());
  child("main.lock").setVisible(soul.lockState == kLock);
  child("main.foot.btn_reset").setVisible(active > 0);
  child("main.foot.btn_activate").setVisible(soul.lockState != kUnLock);
  view().child<Button>("main.foot.btn_activate").setEnabled(soul.lockState != kLock);
}

void ArtifactSoulMediator::onClickActivate() {
  get<Audio>().play("Se_Click_Jihuo_Shenqi");
  // Reached from a refused tap as well, so the lock has to be checked here before anything is
  // sent.
  if (selected().lockState == kLock) return showTip(text("Artifact_Text34"));
  get<ArtifactSystem>().requestUnlockSoul(_artifactId, _selected);
}

void ArtifactSoulMediator::onActivated() {
  // Comes first, so that the panel already has its active look when it pops.
  refresh();
  // A position in `_order` counts from 0 and the panel names from 1: position 2 is "soul3".
  const auto at = std::ranges::find(_order, _selected) - _order.begin();
  Movements::pop(child("main.souls." + ("soul" + std::to_string(at + 1))));
  // Below the button, because in its usual place the number would hide how many souls are active.
  constexpr float kBelowMiddle = 230;
  // Without a change there is no widget to move. In a view 640 high, the number would stand at 320
  // - 230 = 90.
  if (const CombatChangeWidget* change = get<DevelopSystem>().checkCombatChange(*this))
    placeAt(change->view(), {view().size().width / 2, view().size().height / 2 - kBelowMiddle});
}

}  // namespace qel
