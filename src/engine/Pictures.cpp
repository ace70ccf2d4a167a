#include "engine/Pictures.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <mutex>
#include <optional>
#include <set>
#include <unordered_map>
#include <utility>

#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "common/Worker.h"
#include "engine/Fonts.h"
#include "engine/ImageFile.h"
#include "engine/Texture.h"
#include "engine/art/Art.h"
#include "engine/art/Drawing.h"
#include "engine/art/Icons.h"

namespace qel::Pictures {
namespace {

float screenScale = 1;
// The textures that the worker is to paint
std::set<const Texture*> painting;

struct KnownPicture {
  Picture picture;
  // Nobody held the picture at the last freeUnused().
  bool idle = false;
};

std::unordered_map<std::string, KnownPicture>& pictures() {
  static std::unordered_map<std::string, KnownPicture> pictures;
  return pictures;
}

const Picture* find(const std::string& key) {
  const auto found = pictures().find(key);
  if (found == pictures().end()) return nullptr;
  found->second.idle = false;
  return &found->second.picture;
}

const Picture& keep(std::string key, Picture picture) {
  return pictures().insert_or_assign(std::move(key), KnownPicture{std::move(picture)}).first->second.picture;
}

Picture whole(std::shared_ptr<Texture> texture) {
  const Size size = texture->size();
  return {std::move(texture), {0, 0, size.width, size.height}, size, {}};
}

/// The file behind a name, or "". Names may come from a server, so they must not lead out of the data folder.
std::string fileOf(std::string_view name) {
  if (name.empty() || name.front() == '/' || name.find("..") != std::string_view::npos ||
      name.find('\0') != std::string_view::npos)
    return {};
  std::string path = dataPath(name);
  std::error_code error;
  return std::filesystem::is_regular_file(path, error) ? path : std::string();
}

Bitmap readOrDraw(const std::string& path, const std::string& name, float scale) {
  if (auto bitmap = readImage(path)) return std::move(*bitmap);
  Log("engine").warn("The picture {} is broken", path);
  return art::drawingOf(name).paint(scale);
}

/// A picture that the worker paints ahead. The finished job waits for deliver(), which the next frame calls.
struct Job {
  std::shared_ptr<Texture> texture;
  float scale = 1;
  // The file to read; empty when the texture paints itself.
  std::string file;
  // The picture is painted already, or by an earlier job, so only `done` is left to call.
  bool ready = false;
  std::function<void(bool)> done;
  Bitmap bitmap;
  // False for a broken file
  bool good = true;

  void run() {
    if (ready) return;
    if (file.empty()) {
      bitmap = texture->paint(scale);
    } else if (auto read = readImage(file)) {
      bitmap = std::move(*read);
    } else {
      good = false;
    }
  }
};

/// Hands jobs that the worker has done to the main thread.
struct FinishedJobs {
  std::mutex mutex;
  std::vector<std::shared_ptr<Job>> done;
  // Jobs that deliver() has not finished yet.
  std::atomic<int> pending = 0;
};

const std::shared_ptr<FinishedJobs>& finishedJobs() {
  static const auto one = std::make_shared<FinishedJobs>();
  return one;
}

void queue(std::shared_ptr<Job> job) {
  // Reads the tables for painting icons, if need be. The worker must not do so while the main thread reads others.
  art::hasIcon("");
  ++finishedJobs()->pending;
  Worker::runFirst([job = std::move(job), to = finishedJobs()]() mutable {
    try {
      job->run();
    } catch (const std::exception& error) {
      Log("engine").warn("A picture can't be painted ahead: {}", error.what());
      job->good = false;
    }
    // The whole job is handed over, because textures may only end on the main thread.
    const std::lock_guard lock(to->mutex);
    to->done.push_back(std::move(job));
  });
}

/// The picture of a name that lies in a sheet; nothing for names in no sheet. A sheet packs the pictures of a folder
/// into one: asset/items.sheet.json tells where "asset/items/IM_Cocoa2.png" lies, as {"picture": "asset/items.png",
/// "frames": {"IM_Cocoa2": [0, 0, 64, 64]}}.
std::optional<Picture> frameOf(std::string_view name) {
  static std::unordered_map<std::string, Value> sheets;
  const std::string folder(name.substr(0, std::min(name.rfind('/'), name.size())));
  const auto [sheet, isNew] = sheets.try_emplace(folder);
  if (isNew) {
    const std::string file = fileOf(folder + ".sheet.json");
    if (file.empty()) return {};
    JsonResult read = parseJson(readFile(file).value_or(""));
    if (!read) Log("engine").warn("The sheet {} is broken: {}", file, read.error);
    sheet->second = std::move(read.value);
  }
  const Value& place = sheet->second["frames"][art::stem(name)];
  const std::string picture = sheet->second["picture"].text();
  if (place.size() != 4 || fileOf(picture).empty()) return {};
  Picture frame = get(picture);
  const auto number = [&](std::size_t i) { return static_cast<float>(place.at(i).number()); };
  frame.area = {number(0), number(1), number(2), number(3)};
  const bool inside = frame.area.x >= 0 && frame.area.y >= 0 && frame.area.width > 0 && frame.area.height > 0 &&
                      frame.area.right() <= frame.size.width && frame.area.top() <= frame.size.height;
  if (!inside) {
    Log("engine").warn("{} lies outside of its sheet {}", name, picture);
    return {};
  }
  frame.size = frame.area.size();
  return frame;
}

}  // namespace

Picture get(std::string_view name) {
  std::string key(name);
  if (const Picture* found = find(key)) return *found;
  Picture picture;
  const std::string file = fileOf(name);
  if (const auto size = file.empty() ? std::nullopt : imageSize(file)) {
    picture = whole(std::make_shared<Texture>(*size, [file, key] { return readOrDraw(file, key, 1); }));
  } else if (auto frame = file.empty() ? frameOf(name) : std::nullopt) {
    picture = std::move(*frame);
  } else {
    if (!file.empty()) Log("engine").warn("The picture {} is broken", file);
    const art::Drawing drawing = art::drawingOf(name);
    picture = whole(std::make_shared<Texture>(drawing.size, drawing.paint));
  }
  return keep(std::move(key), std::move(picture));
}

Picture icon(std::string_view id, float height) {
  const std::string name(id);
  return bake("icon " + std::to_string(height) + " " + name, {height, height},
              [name, height](float scale) { return art::paintIcon(name, height, scale); });
}

Picture bake(std::string_view key, Size size, float scale, const std::function<Bitmap()>& paint) {
  std::string name = "baked " + std::string(key);
  if (const Picture* found = find(name)) return *found;
  return keep(std::move(name), whole(std::make_shared<Texture>(size, paint, scale)));
}

Picture bake(std::string_view key, Size size, const std::function<Bitmap(float)>& paint) {
  std::string name = "baked " + std::string(key);
  if (const Picture* found = find(name)) return *found;
  return keep(std::move(name), whole(std::make_shared<Texture>(size, paint)));
}

Picture pattern(std::string_view name) {
  std::string key = "pattern " + std::string(name);
  if (const Picture* found = find(key)) return *found;
  const Picture single = get(name);
  auto texture =
      std::make_shared<Texture>(single.size, [source = single.texture](float scale) { return source->paint(scale); });
  texture->setRepeating();
  return keep(std::move(key), whole(std::move(texture)));
}

bool exists(std::string_view name) {
  return !fileOf(name).empty() || frameOf(name).has_value() || art::drawingOf(name).known;
}

void prepare(std::string_view name, std::function<void(bool)> done) {
  const Picture picture = get(name);
  auto job = std::make_shared<Job>();
  job->texture = picture.texture;
  job->scale = screenScale;
  job->file = fileOf(name);
  job->ready =
      job->file.empty() && (picture.texture->isReady(screenScale) || !painting.insert(picture.texture.get()).second);
  job->done = std::move(done);
  queue(std::move(job));
}

void prepare(const std::shared_ptr<Texture>& texture, float scale) {
  if (!painting.insert(texture.get()).second) return;
  auto job = std::make_shared<Job>();
  job->texture = texture;
  job->scale = scale;
  queue(std::move(job));
}

void deliver() {
  if (finishedJobs()->pending == 0) return;
  std::vector<std::shared_ptr<Job>> done;
  {
    const std::lock_guard lock(finishedJobs()->mutex);
    done.swap(finishedJobs()->done);
  }
  finishedJobs()->pending -= static_cast<int>(done.size());
  for (const auto& job : done) {
    if (job->file.empty() && !job->ready) painting.erase(job->texture.get());
    if (!job->good) job->texture->setPaintAtOnce();
    if (job->good && !job->bitmap.empty() && !job->texture->isReady(job->scale))
      job->texture->setPrepared(std::move(job->bitmap), job->scale);
  }
  // The callbacks come last. One of them may fail while it builds a screen, and the curtains must not wait for the
  // other pictures then.
  for (const auto& job : done)
    if (job->done) job->done(job->good);
}

void freeUnused() {
  // Pictures that were loaded ahead aren't shown yet, so a picture goes only when nobody held it the last time either.
  for (auto entry = pictures().begin(); entry != pictures().end();) {
    const bool shown = entry->second.picture.texture.use_count() > 1;
    const bool goes = std::exchange(entry->second.idle, !shown) && !shown;
    entry = goes ? pictures().erase(entry) : std::next(entry);
  }
  Fonts::freeUnused();
}

void setScreenScale(float scale) { screenScale = scale; }

bool arePainting() {
  return std::ranges::any_of(painting, [](const Texture* texture) { return texture->paintedScale() == 0; });
}

}  // namespace qel::Pictures
