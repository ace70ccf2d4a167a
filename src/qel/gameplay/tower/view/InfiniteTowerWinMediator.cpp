/*
 * Fills the popup of a won fight and ties its steps to the frames of one movie: the hats drop in
 * one after another, and the tips appear at frame 25. The tips also serve as the lock, since a tap
 * closes the popup only while they are visible. Closing then runs the callback that came with the
 * data.
 */
#include "qel/gameplay/tower/view/InfiniteTowerWinMediator.h"

#include <algorithm>
#include <utility>

#include "engine/Clip.h"
#include "engine/Figure.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/utils/Audio.h"

namespace qel {

void InfiniteTowerWinMediator::enterWithData(const TowerWin& data) {
  _data = data;
  // Taps that are left over from the fight must not close the popup before the player has seen it.
  onTap(view(), [this] {
    if (child("main.tips").visible()) close();
  });
  int place = 0;
  for (const std::string& hero : data.heroes) {
    Node* spot = view().find("main.hero" + std::to_string(++place));
    if (!spot) break;
    spot->make<Figure>(hero, 0.95f).play("win");
    if (place > 2) spot->setFlippedX(true);
  }
  Clip& movie = view().child<Clip>("main.movie");
  constexpr float kFirstStar = 21, kNextStar = 5;
  const int stars = std::min(data.star, 3);
  for (int star = 1; star <= stars; ++star)
    movie.atFrame(kFirstStar + kNextStar * static_cast<float>(star - 1), [&movie, star, all = stars] {
      Clip& hat =
          movie.slot("stars").make<Clip>("fenshenstar_jiesuan" + std::string(star == 1 ? "" : std::to_string(star)));
      // The row shifts with the number of hats so that it stays near the middle: one hat stands at
      // 0, two at -65 and 73, three at -130, 8 and 146.
      hat.setPosition(-130.0f - 65.0f * static_cast<float>(all - 3) + 138.0f * static_cast<float>(star - 1), 0);
      hat.playOnce();
    });
  movie.atFrame(25.0f, [this] { child("main.tips").setVisible(true); });
  movie.playOnce();
  child("main.tips").setVisible(false);
  get<IconFactory>().fill(child("main.rewards"), data.reward, {.size = 76});
  get<Audio>().stopAll(AudioType::Music);
  get<Audio>().play("Mus_Battle_Win");
}

void InfiniteTowerWinMediator::willBeClosed(Payload&) {
  // The callback is taken out before it runs, so a second close can't call it again.
  if (const auto closed = std::exchange(_data.closed, {})) closed();
}

}  // namespace qel
