/*
 * Sets the medal picture and the number anew on each call, so a node can be used again for another
 * place.
 */
#include "qel/gameplay/common/PlaceMedal.h"

#include <string>

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"

namespace qel {

void showPlace(Node& medal, int place, Surface on) {
  constexpr int kMedals = 3;
  const bool won = place >= 1 && place <= kMedals;
  medal.child("medal").setVisible(won);
  if (won) medal.child<Sprite>("medal").setPicture(Pictures::icon("medal" + std::to_string(place), 56));
  auto& number = medal.child<Label>("number");
  number.setText(place > 0 ? std::to_string(place) : "\u2013");
  // On a medal the number ignores `on`, because the picture is what lies behind it.
  number.setStyle(Skin::text(won ? "number outlined" : "number 28 gold", won ? Surface::Night : on));
  number.setPosition(medal.size().width / 2, medal.size().height / 2 - (won ? 8 : 0));
}

}  // namespace qel
