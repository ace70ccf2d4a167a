/*
 * Fills a popup with a poster's texts and either its downloaded picture or a hero figure. When a
 * picture has loaded, enterWithData ends early with addPaintedButton, which may replace the
 * popup's button by a tap area on the picture. Either button closes the popup before it opens the
 * link.
 */
#include "qel/gameplay/popup/view/PosterMediator.h"

#include "engine/Figure.h"
#include "engine/widgets/Sprite.h"
#include "qel/downloader/Downloader.h"
#include "qel/gameplay/common/FittingFigure.h"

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

  // An empty path, as after a failed download, and a file without a texture both lead to the hero.
  const Picture picture = poster.path.empty() ? Picture() : downloadedPicture(poster.path);
  child("main.picture").setVisible(picture.texture != nullptr);
  child("main.art").setVisible(!picture.texture);
  if (picture.texture) {
    view().child<Sprite>("main.picture").setPicture(picture);
    return addPaintedButton(poster);
  }
  const std::string hero = poster.hero.empty() ? "H001" : poster.hero;
  Figure& figure = child("main.art.figure").add(fittingFigure(hero, kHeroHeight, 1.6f));
  figure.setPosition(5, 0);
  figure.play("stand", true);
}

/// If the picture has a button of its own, that one is used instead of the popup's.
void PosterMediator::addPaintedButton(const Poster& poster) {
  // Without a link or with an empty or reversed range, the popup's own button stays.
  if (!poster.hasButton || poster.link.empty() || poster.x.max <= poster.x.min || poster.y.max <= poster.y.min) return;
  Node& picture = child("main.picture");
  Node& area = picture.make<Node>();
  const auto share = [](double of, float length) { return static_cast<float>(of) * length; };
  area.setAnchor({0, 0});
  // In a picture 600 wide, x from 0.25 to 0.75 gives an area that starts at 150 and is 300 wide.
  area.setPosition(share(poster.x.min, picture.size().width), share(poster.y.min, picture.size().height));
  area.setSize({share(poster.x.max - poster.x.min, picture.size().width),
                share(poster.y.max - poster.y.min, picture.size().height)});
  child("main.btn_go").setVisible(false);
  onTap(area, [this, link = poster.link] {
    close();
    openLink(link);
  });
}

}  // namespace qel
