/*
 * Shows one page of the guide at a time, with a title and a row of dots. Arrows and drags both go
 * through turnBy(), which wraps the number around and hands it to turnToPage(). Page numbers start
 * at 1, as in the names of the layout's nodes, while the table of pages starts at 0.
 */
#include "qel/gameplay/campwar/view/CampWarDiagramMediator.h"

#include <memory>
#include <string>

#include "engine/Clip.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/campwar/view/GuideClip.h"
#include "qel/utils/Audio.h"

namespace qel {

void CampWarDiagramMediator::enterWithData() {
  onTap("main.left_btn", [this] { turnBy(-1); });
  onTap("main.right_btn", [this] { turnBy(1); });
  keep(child("main.touch_layer").touched().connect([this](Node&, const Touch& touch) { onDragPage(touch); }));
  view().child<Sprite>("main.page_2.own_box").setPicture(Pictures::icon("seatBox" + std::to_string(_camp), 80));
  Node& dots = child("main.dots");
  for (std::size_t page = 0; page < _pages.size(); ++page) dots.add(child("circle").clone());
  turnToPage(_page);
}

void CampWarDiagramMediator::turnBy(int pages) {
  get<Audio>().play("Se_Click_Common_Tab");
  const auto count = static_cast<int>(_pages.size());
  // Adding the count keeps the left side of % from being negative. With 5 pages, going back from
  // page 1 gives (0 - 1 + 5) % 5 + 1 = 5, and going on from page 5 gives 10 % 5 + 1 = 1.
  turnToPage((_page - 1 + pages + count) % count + 1);
}

void CampWarDiagramMediator::turnToPage(int pageIndex) {
  setText("main.title_bg.title_label", text(_pages.at(static_cast<std::size_t>(pageIndex) - 1)["title"].view()));
  addCustomContent(pageIndex);
  _page = pageIndex;
  const auto& dots = child("main.dots").children();
  for (std::size_t dot = 0; dot < dots.size(); ++dot)
    dots[dot]->child("select").setVisible(static_cast<int>(dot) + 1 == pageIndex);
}

void CampWarDiagramMediator::addCustomContent(int pageIndex) {
  // find() is used because a page of the table may have no node of its own in the layout.
  for (int page = 1; page <= static_cast<int>(_pages.size()); ++page)
    if (Node* content = view().find("main.page_" + std::to_string(page))) content->setVisible(page == pageIndex);
  if (pageIndex != 1) return;
  playIn("main.page_1.Panel_1", "left_zhenyingzhanyindao");
  playIn("main.page_1.Panel_2", "right_zhenyingzhanyindao");
  const Value& words = _pages.at(0)["desc"];
  setText("main.page_1.Text_left", text(words.at(0).view()));
  setText("main.page_1.Text_right", text(words.at(1).view()));
}

/// Plays the animation of a panel from the beginning, each time its page opens.
void CampWarDiagramMediator::playIn(const char* panel, const char* clip) {
  Node& place = child(panel);
  auto* played = dynamic_cast<Clip*>(place.find("pageAnim"));
  // The clip is made when the page first opens and found by its name later, so that repeated
  // visits don't pile up clips.
  if (!played) {
    played = &place.make<Clip>(clip);
    played->setName("pageAnim");
    played->setPosition(place.size().width / 2, place.size().height / 2);
    colourGuideClip(*played, _camp);
  }
  played->play(1.0f);
}

void CampWarDiagramMediator::onDragPage(const Touch& touch) {
  constexpr float kFar = 40;
  if (touch.phase != Touch::Phase::Ended) return;
  // Only the whole distance at the end of the touch counts. Dragging to the right by more than 40
  // goes back a page, to the left goes on; shorter movements do nothing.
  const float way = touch.at.x - touch.start.x;
  if (way > kFar) turnBy(-1);
  if (way < -kFar) turnBy(1);
}

}  // namespace qel
