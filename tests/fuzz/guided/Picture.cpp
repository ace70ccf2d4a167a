// Pictures that a server offers.
#include "common/File.h"
#include "engine/ImageFile.h"
#include "fuzz/guided/Guided.h"

namespace qel {

std::vector<std::string> seeds() {
  writePng("picture", Bitmap(3, 2));
  return {readFile("picture").value_or("")};
}

void tryOut(std::string_view input) {
  writeFile("picture", input);
  const auto size = imageSize("picture");
  // Looks at the size before anything is decoded, so that a few bytes that name a huge picture
  // cost no time. 1000 by 1000 is still read.
  if (size && size->width * size->height > 1e6f) return;
  const auto picture = readImage("picture");
  // Without a size the comparison is false, so a file whose size can't be told must not give a
  // picture either.
  require(!picture || size == Size{static_cast<float>(picture->width), static_cast<float>(picture->height)},
          "a picture has the size that its file names");
}

}  // namespace qel
