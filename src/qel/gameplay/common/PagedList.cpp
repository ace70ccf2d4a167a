#include "qel/gameplay/common/PagedList.h"

#include <algorithm>

#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"

namespace qel {

namespace {

// After a page has failed to load, pulling the list by so many pixels beyond its end requests that page again.
constexpr float kPull = 20;

/// Creates the text that is shown in the place of the rows while the list is empty.
std::unique_ptr<Node> noticeFor(const Node& rows) {
  auto notice = loadLayout("asset/ui/EmptyList.csb");
  auto rules = std::make_shared<LayoutRules>(*notice->layoutRules());
  if (rows.layoutRules()) rules->placeLike(*rows.layoutRules());
  notice->setLayoutRules(std::move(rules));
  notice->setName("notice").setTouchable(false);
  return notice;
}

}  // namespace

PagedList::PagedList(Client& client, Node& view, Data data)
    : BaseWidget(client, view),
      _data(std::move(data)),
      _rows(view.child<TableView>("rows")),
      _notice(view.add(noticeFor(_rows), 1)) {
  keep(_rows.scrolled().connect([this] { scrolled(); }));
  restart(_data.held);
}

void PagedList::restart(int held) {
  ++_round;
  _held = held;
  _state = held >= _data.most || held % _data.perPage != 0 ? State::Complete : State::Resting;
  _rows.show(static_cast<std::size_t>(held), _data.fill);
  // If the list was scrolled down, `show` has scrolled it back to the first row, and `scrolled` has already asked.
  if (held == 0 && _state != State::Asking) askNext();
  showState();
}

void PagedList::reload(int held) {
  _held = held;
  _rows.reload(static_cast<std::size_t>(held));
  showState();
  // When the list has become shorter, its end may be near, so the next page is needed.
  scrolled();
}

void PagedList::scrolled() {
  const bool across = _rows.toward() == ScrollView::Toward::Right;
  const float beyond = across ? _rows.offset().x - _rows.range().x : _rows.offset().y - _rows.range().y;
  const bool near = beyond > -(across ? _rows.size().width : _rows.size().height) / 2;
  if (_state == State::Failed ? beyond > kPull : _state == State::Resting && near) askNext();
}

void PagedList::askNext() {
  _state = State::Asking;
  const int last = std::min(_held + _data.perPage, _data.most);
  _data.ask(_held + 1, last, bind([this, last, round = _round](std::optional<int> held) {
              if (round != _round || _state != State::Asking) return;
              _state = !held ? State::Failed : *held < last || *held >= _data.most ? State::Complete : State::Resting;
              const bool first = _held == 0;
              reload(held.value_or(_held));
              if (first) {
                // The layout runs now, because later it would stop the animation of the rows.
                adjustLayoutAround(view());
                _rows.raiseRows();
              }
              // The page may not fill the visible part of the list. Then the next one is needed, too.
              scrolled();
            }));
}

void PagedList::showState() {
  _notice.child("cat").setVisible(_state == State::Complete);
  _notice.child<Label>("words").setText(_state == State::Failed   ? text("List_Failed")
                                        : _state == State::Asking ? text("List_Asking")
                                                                  : _data.empty);
  _notice.setVisible(_held == 0);
  if (Node* own = view().find("own")) own->setVisible(_data.fillOwn && _data.fillOwn(*own));
}

}  // namespace qel
