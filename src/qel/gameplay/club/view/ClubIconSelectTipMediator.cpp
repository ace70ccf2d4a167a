/*
 * Fills a table with the icons listed in the "Club_Icon" constant and closes the popup with the
 * number of the tapped row, once a light has played on it up to a set frame.
 */
#include "qel/gameplay/club/view/ClubIconSelectTipMediator.h"

#include "config/ConfigReader.h"
#include "engine/Clip.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"

namespace qel {

void ClubIconSelectTipMediator::enterWithData() {
  const Value& icons = world().config().constant("Club_Icon");
  auto& table = view().child<TableView>("main.icons");
  table.onTap("", [this, &table](int row) {
    // The frame of the icon's light at which the popup closes.
    constexpr float kSeen = 6;
    // Blocks further taps while the light plays, since a second tap would start another light and
    // another close.
    table.setTouchable(false);
    Clip& light = table.cell(row)->make<Clip>("zhongk_shengji");
    light.setScale(1.02f).setZ(-1).setPosition(table.cell(row)->size().width / 2, table.cell(row)->size().height / 2);
    light.atFrame(kSeen, [this, row] { close({row}); });
    light.playOnce();
  });
  table.show(icons.size(), [&icons](Node& cell, int row) {
    // Rows count from 1 and the array from 0: row 1 shows icons.at(0).
    cell.child<Sprite>("picture").setPicture(
        Pictures::icon(icons.at(static_cast<std::size_t>(row) - 1)["id"].view(), 78));
  });
}

}  // namespace qel
