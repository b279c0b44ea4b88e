# The common part of ./play and ./test: `build FOLDER TARGET [CMAKE-OPTION…]` installs the
# packages that are missing, configures the folder once, and builds the target.

packages="clang-19 libclang-rt-19-dev llvm-19 g++ cmake ninja-build ccache mold pkg-config
  libsdl2-dev libsdl2-image-dev libgles-dev libegl-dev libegl1 libegl-mesa0 libgl1-mesa-dri
  libpng-dev libpango1.0-dev libfontconfig-dev libopenal-dev libvorbis-dev libasio-dev libssl-dev
  libcurl4-openssl-dev libcpp-httplib-dev nlohmann-json3-dev protobuf-compiler libprotobuf-dev
  libsqlite3-dev libimgui-dev libbox2d-dev libglm-dev libfmt-dev libpugixml-dev libicu-dev doctest-dev
  librsvg2-bin python3 fonts-averia-serif-gwf fonts-quicksand fonts-noto-core fonts-noto-cjk"

install_missing_packages() {
  command -v dpkg-query >/dev/null || return 0  # CMake says what is missing on other systems

  local installed missing="" package
  installed=" $(dpkg-query --show --showformat='${db:Status-Status}=${Package} ' $packages \
    2>/dev/null || true)"  # it fails when it doesn't know one of them
  for package in $packages; do
    [[ $installed == *" installed=$package "* ]] || missing+=" $package"
  done
  [ -n "$missing" ] || return 0

  local as_root=""
  [ "$(id -u)" = 0 ] || as_root=sudo
  if [ -n "$as_root" ] && ! command -v sudo >/dev/null; then
    echo "Some packages are missing, and only root can install them. Ask for this, then start again:" >&2
    echo "  apt-get update && apt-get install --yes --no-install-recommends$missing" >&2
    exit 1
  fi
  echo "These packages are missing and are installed now (all of them take 2 GB):$missing"
  $as_root apt-get update
  $as_root env DEBIAN_FRONTEND=noninteractive \
    apt-get install --yes --no-install-recommends $missing
}

# CMake remembers where it was: in a folder that was moved or copied it would build the former one.
forget_other_place() {
  local folder=$1 place
  [ -f "$folder/CMakeCache.txt" ] || return 0
  place=$(sed -n 's/^CMAKE_CACHEFILE_DIR:INTERNAL=//p' "$folder/CMakeCache.txt")
  [ "$place" -ef "$folder" ] && return 0
  echo "This folder was built as $place: it is built anew."
  rm -rf "$folder"
}

build() {
  local folder=$1 target=$2
  shift 2

  install_missing_packages
  forget_other_place "$folder"
  # Later changes of CMake's files are Ninja's business.
  [ -f "$folder/build.ninja" ] || cmake -G Ninja -S . -B "$folder" \
    -DCMAKE_C_COMPILER=clang-19 -DCMAKE_CXX_COMPILER=clang++-19 "$@"
  ninja -C "$folder" "$target"
}
