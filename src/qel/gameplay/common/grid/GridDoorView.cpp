/*
 * Shows a door as a still picture while closed and as a clip while open. refreshView() compares
 * the keys and switches between the two. runDoorDisappearAni() hides both and plays a last clip,
 * and _disappearing holds off refreshes until that has ended.
 */
#include "qel/gameplay/common/grid/GridDoorView.h"

#include <utility>

#include "engine/Clip.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/grid/GridThings.h"

namespace qel {

GridDoorView::GridDoorView(Client& client, Node& view, const Data& data)
    : BaseWidget(client, view),
      _picture(view.add(elementPicture(data.picture))),
      _clip(view.make<Clip>("door_fengshenmen")) {
  _picture.setName("closed");
  _clip.setName("open");
  _clip.loop(static_cast<float>(_clip.totalFrames()), 25.0f);
  // A door that is open from the start begins at frame 25, past the opening that refreshView()
  // plays from frame 1.
  _clip.play(25.0f);
  refreshView(data.curKeys, data.needKeys);
}

void GridDoorView::refreshView(int curKeys, int needKeys) {
  if (_disappearing) return;
  const bool opens = curKeys >= needKeys;
  if (needKeys > 1 && !_count) _count = &addGridTag(view(), -46);
  if (_count) {
    _count->child<Label>("text").setText(text("MYTH_KEY_COUNT", Value::map({{"cur", curKeys}, {"max", needKeys}})));
    _count->setVisible(!opens);
  }
  _picture.setVisible(!opens);
  // Without this check each refresh would play the opening again.
  if (opens == _clip.visible()) return;
  _clip.setVisible(opens);
  if (opens)
    // From the first frame on, which shows how the door opens.
    _clip.play(1.0f);
  else
    _clip.stop();
}

void GridDoorView::runDoorDisappearAni(std::function<void()> func) {
  if (_disappearing) return;
  _disappearing = true;
  _picture.setVisible(false);
  if (_count) _count->setVisible(false);
  _clip.setVisible(false);
  Clip& clip = view().make<Clip>("disappear_fengshenmen");
  clip.atEnd(bind([this, &clip, func = std::move(func)] {
    clip.remove();
    // Reset before `func` runs, so that `func` can already refresh this door.
    _disappearing = false;
    if (func) func();
  }));
  clip.playOnce();
}

}  // namespace qel
