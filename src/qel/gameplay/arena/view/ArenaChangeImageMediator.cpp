/*
 * Fills a list with the player's figures and marks the one worn in this arena, with the motto
 * below it. A tap on a figure sends a request and closes the popup, while an edited motto is sent
 * from a second popup and shown here once its event arrives. Both handlers look up the arena by
 * the stored type.
 */
#include "qel/gameplay/arena/view/ArenaChangeImageMediator.h"

#include "engine/widgets/TableView.h"
#include "qel/gameplay/arena/controller/Arenas.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

void ArenaChangeImageMediator::enterWithData(const ChooseArenaImage& data) {
  _type = data.type;
  // The list must be filled before the table is shown, because cells and taps read it by row.
  _heads = PlayerLooks(world()).getShowHeadImgList();
  auto& list = view().child<TableView>("list");
  list.onTap("", [this](int row) { onClickHeadIcon(row); });
  const std::string frame = world().get<Player>().getHeadFrame();
  list.show(_heads.size(), [this, frame](Node& cell, int row) {
    // Rows count from 1 and the vector from 0, so row 1 is _heads[0].
    const LookChoice& head = _heads[static_cast<std::size_t>(row - 1)];
    const bool worn = head.id == arenaOf(client(), _type).getHeadImg();
    get<IconFactory>().showPlayer(cell.child("head"), head.id, frame);
    GameStyle::setClosed(cell.child("head"), !head.unlocked);
    cell.child("lock").setVisible(!head.unlocked);
    cell.child("glow").setVisible(worn);
    cell.child("mark").setVisible(worn);
  });
  onTap("declare.btn_words", &ArenaChangeImageMediator::onClickDeclaration);
  mapEvent(EVT_ARENA_CHANGEDECLARE, [this](const None&) { showDeclaration(); });
  for (const auto& event : {EVT_ARENA_GETDATACLOSEVIEW, EVT_ARENA_REFRESHARENABYERROR})
    mapEvent(event, [this](const None&) { close(); });
  showDeclaration();
}

void ArenaChangeImageMediator::showDeclaration() {
  const AnyArena& arena = arenaOf(client(), _type);
  const std::string own = arena.getDeclareText();
  // The player's own motto is shown as written; the default is a key that still has to be looked
  // up.
  setText("declare.words", own.empty() ? text(arena.defaultMotto()) : own);
}

void ArenaChangeImageMediator::onClickDeclaration() {
  AnyArena& arena = arenaOf(client(), _type);
  // The editor gets only the player's own words, so it starts empty while the default motto is on
  // show.
  popup(kArenaManifestoTipView, {.content = arena.getDeclareText()}, [&arena](const DeclarationEdited& words) {
    if (words.changed) arena.requestChangeDeclare(words.content, {});
  });
}

void ArenaChangeImageMediator::onClickHeadIcon(int row) {
  const LookChoice& head = _heads[static_cast<std::size_t>(row - 1)];
  AnyArena& arena = arenaOf(client(), _type);
  // The worn figure is refused first, then a locked one with its reason. In both cases the popup
  // stays open for another choice.
  if (head.id == arena.getHeadImg()) return showTip(text("Arean_New_Player_Change_Fail"));
  if (!head.unlocked) return showTip(head.missing);
  arena.requestChangePlayerImage(head.id);
  close();
}

}  // namespace qel
