/*
 * Keeps track of which guide book pages are new: a page has a red point until its id is noted as
 * true, and the book counts as new while at least one unlocked page has one.
 */
#include "qel/gameplay/guide/GuideBookSystem.h"

#include <algorithm>

#include "qel/base/Events.h"
#include "qel/gameplay/guide/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

bool GuideBookSystem::hasNew() const {
  const auto entries = getGuideBook().entries();
  return std::ranges::any_of(entries,
                             [this](const GuideBook::Entry& entry) { return getGuideBookRedPointState(entry.id); });
}

void GuideBookSystem::tryEnter(const std::string& entry) const {
  if (isOpen()) push(kGuideBookView, {entry});
}

bool GuideBookSystem::getGuideBookRedPointState(const std::string& entry) const {
  return !notesOf(client()).boolean(entry);
}

void GuideBookSystem::setGuideBookRedPointState(const std::string& entry) const {
  // Noted before the event goes out, so that a listener which asks again finds the page read.
  notesOf(client()).set(entry, true);
  dispatch(EVT_REDPOINT_REFRESH);
}

}  // namespace qel
