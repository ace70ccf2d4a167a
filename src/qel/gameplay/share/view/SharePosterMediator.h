#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/share/api.h"

namespace qel {

/// A poster: whoever is to be shown stands on the stage, with the player's name. It can be kept as a picture.
class SharePosterMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const SharePoster& data);

 private:
  void showHeroes();
  void keepPicture();
  void handOver(const std::string& file);
  SharePoster _data;
};

}  // namespace qel
