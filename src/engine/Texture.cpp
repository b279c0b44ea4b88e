/*
 * Prepares pictures for blending and reads picture files on threads beside the game. FetchSoon
 * queues a reading with the Readers; its result reaches the texture through the future pixels_,
 * which TakePixels empties. Pixels made in memory go the same way, with a future that is ready at
 * once. The texture owns its reading and the queues hold it weakly, so letting go of it calls off
 * one that has not begun.
 */
#include "engine/Texture.h"

#include <algorithm>
#include <condition_variable>
#include <cstring>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/App.h"
#include "engine/Log.h"

namespace {

// The form in which pictures are blended without dark or bright edges.
Pixels MultipliedByAlpha(Pixels pixels) {
  // Adding 127 rounds to the nearest: 200 at alpha 128 gives 25727 / 255 = 100.
  for (size_t i = 0; i < pixels.bytes.size(); i += 4) {
    uint8_t* pixel = &pixels.bytes[i];
    if (pixel[3] == 255) continue;
    for (int part = 0; part < 3; ++part) pixel[part] = (pixel[part] * pixel[3] + 127) / 255;
  }
  return pixels;
}

// The mean of four pixels each, two of their parts at a time. Colours are multiplied by their
// alpha, so no part needs another.
Pixels Halved(const Pixels& pixels) {
  // An odd last column or row is left out: 5 wide becomes 2.
  Pixels half(pixels.width / 2, pixels.height / 2);
  const auto parts = [](const uint8_t* pixel, int shift) {
    uint32_t all;
    std::memcpy(&all, pixel, 4);
    // Two bytes with 16 bits of room each, so four of them can add up to 1020 without spilling
    // into the neighbour.
    return all >> shift & 0x00FF00FF;
  };
  for (int y = 0; y < half.height; ++y) {
    const uint8_t* upper = pixels.At(0, 2 * y);
    const uint8_t* lower = pixels.At(0, 2 * y + 1);
    uint8_t* to = half.At(0, y);
    for (int x = 0; x < half.width; ++x) {
      const auto mean = [&](int shift) {
        const uint32_t sum = parts(upper + 8 * x, shift) + parts(upper + 8 * x + 4, shift) +
                             parts(lower + 8 * x, shift) + parts(lower + 8 * x + 4, shift);
        // The 2 in each half rounds: 10, 11, 11 and 11 sum to 43, and 45 >> 2 is 11. The mask
        // clears bits that slide from the upper half into the lower.
        return (sum + 0x00020002) >> 2 & 0x00FF00FF;
      };
      const uint32_t all = mean(0) | mean(8) << 8;
      std::memcpy(to + 4 * x, &all, 4);
    }
  }
  return half;
}

// A missing or undecodable file gives a 2 by 2 magenta picture, so whoever takes the pixels still
// gets some.
TexturePixels ReadFile(const ContentSource& source, const std::string& file) {
  const auto bytes = source.Read(file);
  if (!bytes) LogError("The picture file " + file + " is missing");
  auto pixels = bytes ? DecodePixels(*bytes, file) : std::nullopt;
  return TexturePixels(pixels ? std::move(*pixels) : Pixels(2, 2, {1, 0, 1, 1}));
}

}  // namespace

TexturePixels::TexturePixels(Pixels whole) {
  constexpr size_t most = 4;   // below that, neighbours in an atlas would shine in
  constexpr int smallest = 2;  // pixels: who draws looks at neighbours
  whole = MultipliedByAlpha(std::move(whole));
  if (std::min(whole.width, whole.height) < smallest) {
    whole = whole.Resized(std::max(whole.width, smallest), std::max(whole.height, smallest));
  }
  sizes.push_back(std::move(whole));
  // 16 by 16 gives 16, 8, 4 and 2; 100 by 6 stops after 50 by 3, as half of 3 would be too small.
  while (sizes.size() < most && std::min(sizes.back().width, sizes.back().height) >= 2 * smallest) {
    sizes.push_back(Halved(sizes.back()));
  }

  const Pixels& all = sizes[0];
  const int columns = SquaresIn(all.width), rows = SquaresIn(all.height);
  // One column and row more than there are squares, left at 0, so sums need no special case at the
  // edges. The squares with holes in a rectangle follow from its corners: lower right - upper
  // right - lower left + upper left.
  holes.resize(size_t(columns + 1) * (rows + 1));
  std::vector<uint8_t> leastAlpha(columns);
  for (int row = 0; row < rows; ++row) {
    std::ranges::fill(leastAlpha, 255);
    for (int y = row * squareSide; y < std::min((row + 1) * squareSide, all.height); ++y) {
      const uint8_t* alpha = all.At(0, y) + 3;
      for (int x = 0; x < all.width; ++x) {
        uint8_t& least = leastAlpha[x / squareSide];
        least = std::min(least, alpha[4 * x]);
      }
    }
    uint32_t inRow = 0;
    for (int column = 0; column < columns; ++column) {
      inRow += leastAlpha[column] < 255;
      const size_t above = size_t(row) * (columns + 1) + column + 1;
      holes[above + columns + 1] = holes[above] + inRow;
    }
  }
}

// Threads that read files beside the game. They are only a few, and wait when nobody takes what
// they have read: it takes its room twice until the graphics card has it.
class Texture::Readers {
 public:
  Readers() {
    constexpr int most = 3;
    for (int i = 0; i < most; ++i) {
      threads_.emplace_back([this, logger = App::Current().logger](const std::stop_token& stop) {
        Logger::MakeCurrent(logger.get());
        while (const auto reading = WaitForNext(stop)) (*reading)();
      });
    }
  }

  void Add(const std::shared_ptr<Reading>& reading) {
    const std::lock_guard lock(mutex_);
    waiting_.push_back(reading);
    wakes_.notify_one();
  }

  // The game can't go on without it: who waits reads it himself, unless somebody has begun.
  void ReadNow(const std::shared_ptr<Reading>& reading) {
    // Taking it out of the queue under the lock decides who runs it, for a packaged task may run
    // only once. If a thread has begun, the caller waits on the future instead. The place freed in
    // read_ may let a sleeping thread go on.
    std::unique_lock lock(mutex_);
    const auto isIt = [&](const std::weak_ptr<Reading>& other) { return other.lock() == reading; };
    const bool isWaiting = std::erase_if(waiting_, isIt) > 0;
    std::erase_if(read_, isIt);
    lock.unlock();
    wakes_.notify_one();
    if (isWaiting) (*reading)();
  }

 private:
  std::shared_ptr<Reading> WaitForNext(const std::stop_token& stop) {
    // read_ counts readings from their beginning until they are taken or dropped, so this limits
    // those under way and those finished together.
    constexpr size_t mostRead = 3;
    const auto isForgotten = [](const std::weak_ptr<Reading>& reading) {
      return reading.expired();
    };
    const auto canGoOn = [&] {
      std::erase_if(waiting_, isForgotten);
      std::erase_if(read_, isForgotten);
      return !waiting_.empty() && read_.size() < mostRead;
    };
    std::unique_lock lock(mutex_);
    while (wakes_.wait(lock, stop, canGoOn)) {
      // A texture lets go of its reading without this mutex, so it can vanish even after the
      // check.
      const auto next = waiting_.front().lock();
      waiting_.pop_front();
      if (!next) continue;
      read_.push_back(next);
      return next;
    }
    return nullptr;
  }

  std::mutex mutex_;
  std::condition_variable_any wakes_;
  std::deque<std::weak_ptr<Reading>> waiting_, read_;
  std::vector<std::jthread> threads_;  // the last member: they end before the rest goes
};

std::shared_ptr<Texture> Texture::FromFile(Files::Source source, std::string file) {
  auto texture = std::make_shared<Texture>(0, 0);
  texture->source_ = std::move(source);
  texture->file_ = std::move(file);
  return texture;
}

std::shared_ptr<Texture> Texture::FromPixels(Pixels pixels) {
  auto texture = std::make_shared<Texture>(pixels.width, pixels.height);
  std::promise<TexturePixels> ready;
  ready.set_value(TexturePixels(std::move(pixels)));
  texture->pixels_ = ready.get_future();
  return texture;
}

std::shared_ptr<Texture> Texture::FromBytes(std::string_view bytes, const std::string& what) {
  auto pixels = DecodePixels(bytes, what);
  return pixels ? FromPixels(std::move(*pixels)) : nullptr;
}

std::shared_ptr<Texture> Texture::Target(int width, int height) {
  auto texture = std::make_shared<Texture>(width, height);
  texture->kind_ = Kind::Target;
  return texture;
}

std::shared_ptr<Texture> Texture::Mask(int width, int height) {
  auto texture = std::make_shared<Texture>(width, height);
  texture->kind_ = Kind::Mask;
  return texture;
}

void Texture::FetchSoon() {
  // Noted even when nothing needs fetching, as for a file that is on the card or already being
  // read.
  wantedAt_ = App::Current().realNow;
  if (file_.empty() || gpu_ || pixels_.valid()) return;
  // The task holds copies of the source and the name, not the texture, which may go while a thread
  // still reads.
  reading_ = std::make_shared<Reading>(
      [source = source_, file = file_] { return ReadFile(*source, file); });
  pixels_ = reading_->get_future();
  App::State<Readers>().Add(reading_);
}

bool Texture::IsFetched() const {
  return pixels_.valid() && pixels_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

TexturePixels Texture::TakePixels() {
  FetchSoon();
  if (reading_) App::State<Readers>().ReadNow(reading_);
  reading_ = nullptr;
  // This leaves pixels_ empty: a file can be fetched again, but pixels made in memory can be taken
  // only once.
  return pixels_.get();
}

void Texture::Unload() {
  if (file_.empty()) return;
  gpu_ = nullptr;
  reading_ = nullptr;
  pixels_ = {};
}

size_t Texture::Bytes() const {
  const size_t pixels = size_t(width_) * height_;
  // The smaller sizes add about a third: 1/4 + 1/16 + 1/64 is 21/64.
  return gpu_ ? 4 * (pixels + pixels / 3) : 0;  // with its smaller sizes
}

void Texture::WriteMask(int x, int y, int width, int height, std::vector<uint8_t> bytes) {
  changes_.push_back({x, y, width, height, std::move(bytes)});
}
