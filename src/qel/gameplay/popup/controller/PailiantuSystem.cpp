#include <algorithm>
#include <set>

#include "protocol/popup.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/WebService.h"
#include "qel/downloader/Downloader.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/popup/api.h"
#include "qel/launch/api.h"

namespace qel {

namespace {
const std::string kSeen = "Poster_";
// The folder of downloaded pictures.
const std::string kPictures = "posters";
}  // namespace

PailiantuSystem::PailiantuSystem(Client& client) : Service(client) {
  mapEvent(EVT_ENTER_GAME, &PailiantuSystem::init);
  mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
    if (shown.view == kHomeView.name) showNext();
  });
}

/// Loads the posters once a day, but none for new players.
void PailiantuSystem::init() {
  if (world().get<Player>().isNew() || hasSeenToday(client(), "_posters")) return;
  markSeenToday(client(), "_posters");
  ask(protocol::popup::kGetPosters, {}, bind([this](const protocol::popup::Posters& data) { take(data.posters); }), {},
      Waiting::Hidden);
}

/// Removes the pictures of earlier posters, because the Downloader has only so much room for new ones.
void PailiantuSystem::removeOldPictures() {
  std::set<std::string> listed;
  for (const Poster& poster : _posters) listed.insert(fileNameOf(poster.url));
  const WritableFolder& folder = get<Downloader>().folder();
  for (const std::string& file : folder.list(kPictures))
    if (!listed.contains(file)) folder.remove(kPictures + "/" + file);
}

void PailiantuSystem::take(const Value& posters) {
  _posters = readFields<std::vector<Poster>>(posters);
  removeOldPictures();
  std::erase_if(_posters, [this](const Poster& poster) {
    return get<CustomDataSystem>().has(PrefixType::kGlobal, kSeen + poster.id);
  });
  std::ranges::stable_sort(_posters, [](const Poster& a, const Poster& b) { return a.priority > b.priority; });
  for (Poster& poster : _posters)
    if (isWebAddress(poster.url)) poster.status = Poster::Status::Downloading;
  // Loops over a copy, because a picture that is already on the device shows its poster at once and so changes the
  // list.
  for (const Poster& poster : std::vector(_posters)) {
    if (poster.status != Poster::Status::Downloading) continue;
    const auto ended = [this, id = poster.id](Poster::Status status, const std::string& path) {
      for (Poster& waiting : _posters)
        if (waiting.id == id) {
          waiting.status = status;
          waiting.path = path;
        }
      showAtHome();
    };
    get<Downloader>().fetchOnce(poster.url, kPictures,
                                bind([ended](const std::string& path) { ended(Poster::Status::Downloaded, path); }),
                                bind([ended](const std::string&) { ended(Poster::Status::Failed, ""); }));
  }
  showAtHome();
}

void PailiantuSystem::showAtHome() {
  if (client().hasScene() && client().scene().getTopViewName() == kHomeView.name) showNext();
}

void PailiantuSystem::showNext() {
  // Other popups come first, and a poster must not cover what a tutorial points at.
  if (client().scene().popups().getViewCount() > 0 || isInStoryOrGuide(client())) return;
  // A poster whose picture can't be downloaded is shown without it.
  const auto ready =
      std::ranges::find_if(_posters, [](const Poster& poster) { return poster.status != Poster::Status::Downloading; });
  if (ready == _posters.end()) return;
  const Poster poster = *ready;
  _posters.erase(ready);
  get<CustomDataSystem>().setValue(PrefixType::kGlobal, kSeen + poster.id, 1);
  popup(kPosterView, poster);
}

}  // namespace qel
