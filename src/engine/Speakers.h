#pragma once

#include <memory>
#include <vector>

class App;

// Lets the player hear the sources of an App. It outlives restarts. Without a sound device there is
// silence, and the game notices nothing.
class Speakers {
 public:
  enum class Output { Device, Memory };

  explicit Speakers(Output output = Output::Device);
  ~Speakers();

  void Follow(App& app);  // once a frame, after it has been played

  // What Output::Memory would let you hear next: left and right in turn, 44100 pairs a second.
  std::vector<float> Render(double seconds);

 private:
  class Device;
  std::unique_ptr<Device> device_;
};
