#include "qel/gameplay/popup/view/PosterMediator.h"

#include <algorithm>

#include "engine/Figure.h"
#include "engine/widgets/Sprite.h"
#include "qel/downloader/Downloader.h"

namespace qel {

namespace {
constexpr float kHeroHeight = 250;
}

void PosterMediator::enterWithData(const Poster& poster) {
  setText("main.title", text(poster.name));
  setText("main.text", text(poster.desc));
  if (!poster.button.empty()) setText("main.btn_go", text(poster.button));
  child("main.btn_go").setVisible(!poster.link.empty());
  onTap("main.btn_go", [this, link = poster.link] {
    close();
    openLink(link);
  });

  const Picture picture = poster.path.empty() ? Picture() : downloadedPicture(poster.path);
  child("main.picture").setVisible(picture.texture != nullptr);
  child("main.art").setVisible(!picture.texture);
  if (picture.texture) return view().child<Sprite>("main.picture").setPicture(picture);
  const std::string hero = poster.hero.empty() ? "H001" : poster.hero;
  const float scale = std::min(1.6f, kHeroHeight / std::max(Figure(hero).height(), 1.0f));
  Figure& figure = child("main.art.figure").make<Figure>(hero, scale);
  figure.setPosition(5, 0);
  figure.play("stand", true);
}

}  // namespace qel
