/*
 * Shows new messages of one channel by checking for them on a timer. The id in _last is the mark
 * between old and new: start() sets it to the newest known message, and next() moves it on with
 * each line shown or skipped. This relies on newer messages having higher ids and standing later
 * in the list.
 */
#include "qel/gameplay/chat/view/ChatFlowWidget.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/chat/view/ChatMessageList.h"

namespace qel {

ChatFlowWidget::ChatFlowWidget(Client& client, Node& view) : BaseWidget(client, view) { setVisible(false); }

void ChatFlowWidget::start(const std::string& channelId) {
  _channelId = channelId;
  const std::vector<const Message*> known = get<ChatSystem>().getShowMessage(channelId);
  // Only lines that are written from now on are shown.
  _last = known.empty() ? 0 : known.back()->getId();
  every(1, [this] { next(); });
}

void ChatFlowWidget::next() {
  const std::vector<const Message*> messages = get<ChatSystem>().getShowMessage(_channelId);
  // Lines that come while another screen is in front are skipped.
  if (!view().parent()->shown() && !messages.empty()) _last = messages.back()->getId();
  // Has to follow the skipping above, so that the mark also moves on while a line is still
  // running.
  if (_messageRuns) return;
  for (const Message* message : messages) {
    if (message->getId() <= _last) continue;
    _last = message->getId();
    _messageRuns = true;
    setVisible(true);
    setText("line.name", speakerOf(*this, *message));
    setText("line.text", chatLine(*this, *message));
    adjustLayout(view());
    Node& line = child("line");
    const Label& words = label("line.text");
    const float room = view().size().width, start = line.position().x;
    // The right end of the text, measured from the label's left edge: position 100, anchor 0.5,
    // size 40 and a text of 400 give 480.
    const float width = words.position().x - words.anchor().x * words.size().width + words.textSize().width;
    // In a room of 400, an end at 480 gives a way of 108, which takes 1.8 at 60 per unit of time.
    // Short texts get 0 and stand still.
    const float way = std::max(width - room + 28, 0.0f);
    line.run(sequence({delay(2), moveBy(std::max(way / 60, 0.1f), {-way, 0}), delay(2), call([this, &line, start] {
                         line.setPosition(start, line.position().y);
                         _messageRuns = false;
                         setVisible(false);
                       })}));
    // One line per call; the remaining messages are still above _last and wait for later calls.
    return;
  }
}

}  // namespace qel
