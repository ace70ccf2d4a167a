/*
 * Starts PailiantuSystem, whose constructor subscribes to the events that load and show posters,
 * and registers the poster popup together with a Poster that has a hero and a link but no picture.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/popup/view/PosterMediator.h"

namespace qel::features {

void popup(Client& client) {
  client.startWith<PailiantuSystem>();
  client.views().add<PosterMediator>(kPosterView, "asset/ui/PosterView.csb",
                                     {.id = "Poster_Opening",
                                      .name = "Poster_Opening_Name",
                                      .desc = "Poster_Opening_Desc",
                                      .hero = "H031",
                                      .link = "view://CDKeyView&viewType=popup"});
}

}  // namespace qel::features
