#include "qel/gameplay/bag/view/BuyGoldSuccMediator.h"

#include "engine/Clip.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/bag/controller/GoldLuck.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/utils/Audio.h"

namespace qel {

void BuyGoldSuccMediator::enterWithData(const GoldSuccess& data) {
  const GoldLuck luck = GoldLuck::of(data);
  const bool series = data.times > 1;
  const char* movie = series           ? "dianjin_dachenggong_dianjinshouxin"
                      : luck.crits > 0 ? "dianjin_baoji_dianjinshouxin"
                                       : "dianjinchenggong_dianjinshouxin";
  get<Audio>().play(series ? "Se_Effect_Gold_Crit" : "Se_Effect_Gold");

  Node& main = child("main");
  Clip& clip = main.make<Clip>(movie);
  clip.setPosition(main.size().width / 2, main.size().height / 2);
  const auto write = [&clip](const char* slot, const std::string& words, const char* style, float y = 0) {
    Label& label = clip.slot(slot).make<Label>(words, Skin::text(style));
    label.setPosition(0, y);
  };
  write("gold", GameStyle::changeText(luck.gold), "number 36 gold");
  if (series) {
    const Value words = Value::map({{"times", luck.buys}, {"crittimes", luck.crits}});
    write("gold", text(luck.crits > 0 ? "Tapgold_Tips10" : "Tapgold_Tips11", words), "heading", 62);
  } else if (luck.crits > 0) {
    write("num", "\u00D7" + std::to_string(luck.factor), "title");
  }
  child("main.hint").setVisible(false);
  clip.atFrame(50.0f, bind([this] {
                 _seen = true;
                 child("main.hint").setVisible(true);
               }));
  clip.playOnce();
}

void BuyGoldSuccMediator::onTouchMaskLayer() {
  if (!_seen) return;
  get<Audio>().play("Se_Click_Common_2");
  close();
}

}  // namespace qel
