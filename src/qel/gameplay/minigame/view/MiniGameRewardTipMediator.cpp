/*
 * Fills a list of the tip with one cloned entry for each amount, showing its icon and number.
 * Entries are added without clearing, so each path should be filled once per opening.
 */
#include "qel/gameplay/minigame/view/MiniGameRewardTipMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void MiniGameRewardTipMediator::fill(std::string_view path, const Amounts& amounts) {
  for (const Amount& one : amounts) {
    Node& entry = child(path).add(child("entry").clone());
    entry.setVisible(true);
    entry.child<Sprite>("icon").setPicture(get<IconFactory>().createPic(one.id));
    entry.child<Label>("num").setText(GameStyle::amountText(one.amount));
  }
}

}  // namespace qel
