#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/share/api.h"

namespace qel {

/// A poster with a hero or the main team, and the player's name. It can be saved as a picture.
class SharePosterMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const SharePoster& data);

 private:
  std::string shareText() const;
  void showPlace(std::size_t style);
  void showHeroes();
  void savePicture();
  void sharePicture(const std::string& file);
  SharePoster _data;
  std::size_t _style = 0;
};

}  // namespace qel
