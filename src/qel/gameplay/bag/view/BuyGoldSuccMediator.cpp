/*
 * Plays the animation for bought gold and writes the total into its slots, so the words move with
 * it. GoldTotal sums up the purchases, and their number and critical hits choose the clip and the
 * texts. Taps are ignored until the animation reaches the frame that unlocks closing.
 */
#include "qel/gameplay/bag/view/BuyGoldSuccMediator.h"

#include "engine/Clip.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/bag/controller/GoldTotal.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/utils/Audio.h"

namespace qel {

void BuyGoldSuccMediator::enterWithData(const GoldSuccess& data) {
  const GoldTotal total = GoldTotal::of(data);
  const bool isSeries = data.times > 1;
  // A series has one clip, with or without critical hits; only a single purchase has a clip of its
  // own for a hit.
  const char* clipName = isSeries          ? "dianjin_dachenggong_dianjinshouxin"
                         : total.crits > 0 ? "dianjin_baoji_dianjinshouxin"
                                           : "dianjinchenggong_dianjinshouxin";
  get<Audio>().play(isSeries ? "Se_Effect_Gold_Crit" : "Se_Effect_Gold");

  Node& main = child("main");
  Clip& clip = main.make<Clip>(clipName);
  clip.setPosition(main.size().width / 2, main.size().height / 2);
  const auto write = [&clip](const char* slot, const std::string& words, const char* style, float y = 0) {
    Label& label = clip.slot(slot).make<Label>(words, Skin::text(style));
    label.setPosition(0, y);
  };
  write("gold", GameStyle::changeText(total.gold), "number 36 gold");
  // A series tells how many hits there were, a single purchase its factor: 2 is written as ×2.
  if (isSeries) {
    const Value words = Value::map({{"times", total.purchases}, {"crittimes", total.crits}});
    write("gold", text(total.crits > 0 ? "Tapgold_Tips10" : "Tapgold_Tips11", words), "heading", 62);
  } else if (total.crits > 0) {
    write("num", "\u00D7" + std::to_string(total.factor), "title");
  }
  child("main.hint").setVisible(false);
  // The hint appears together with the permission to close.
  clip.atFrame(50.0f, bind([this] {
                 _canClose = true;
                 child("main.hint").setVisible(true);
               }));
  clip.playOnce();
}

void BuyGoldSuccMediator::onTouchMaskLayer() {
  if (!_canClose) return;
  get<Audio>().play("Se_Click_Common_2");
  close();
}

}  // namespace qel
