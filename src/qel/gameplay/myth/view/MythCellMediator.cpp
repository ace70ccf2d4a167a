#include "qel/gameplay/myth/view/MythCellMediator.h"

#include "engine/Action.h"
#include "qel/gameplay/myth/view/MythViews.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

void MythCellMediator::showAfterOpening(std::string path) {
  child(path).setOpacity(0).setTouchable(false);
  // What the popup offers stays behind on the old floor.
  mapEvent(EVT_MYTH_GO_NEXT_FLOOR_START, [this](const None&) { close(); });
  mapEvent(EVT_MYTH_POP_ANIM_END, [this, path = std::move(path)](const None&) {
    Node& part = child(path);
    if (part.opacity() > 0) return;
    // The choices take no taps for a moment, so that a tap meant for the map doesn't choose or pay for anything.
    part.run(sequence({fadeIn(0.16f), delay(0.3f), call([&part] { part.setTouchable(true); })}));
  });
}

const GridElement* MythCellMediator::elementAt(GridPos pos) const {
  const GridCell* cell = get<MythSystem>().getMythGame().getFloor().getGrid(pos);
  return cell ? cell->getElement() : nullptr;
}

void MythCellMediator::askForDiamonds() {
  popup(kMythCommonNoticeView,
        {.title = text("MYTH_DIAMOND_TITLE"),
         .showStr = text("Myth_DIAMOND_NOT_ENOUGH_CONTENT"),
         .surBtnName = text("MYTH_GAME_SURE"),
         .cancelBtnName = text("MYTH_GAME_CANCEL"),
         .sureBtnCallback = [&client = client()] { client.open(Route::to(kRechargeMainView)); }});
}

}  // namespace qel
