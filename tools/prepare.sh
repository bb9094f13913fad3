# For ./run and ./test: installs what is missing, and builds.
top=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)
packages=(
  clang-16 lld-16 llvm-16 clang-format-16 black libclang-rt-16-dev cmake ninja-build ccache pkg-config
  libsdl2-dev libsdl2-image-dev libgles-dev libegl-dev libgl1-mesa-dri libglm-dev libfreetype-dev fonts-noto-cjk
  libopenal-dev libsndfile1-dev libavformat-dev libavcodec-dev libswscale-dev libcurl4-openssl-dev libssl-dev libsqlite3-dev libzip-dev libsimdjson-dev libicu-dev
  libtinygltf-dev librsvg2-dev libcpp-httplib-dev ca-certificates libgtest-dev libbenchmark-dev libpulse-dev xvfb xdotool
)

give_up() {
  echo "$1" >&2
  exit 1
}

install_packages() {
  local missing
  missing=$(printf '%s\n' "${packages[@]}" | grep -vxFf <(
    dpkg-query -W -f '${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null | sed -n 's/^installed //p'))
  [ -n "$missing" ] || return 0
  missing=${missing//$'\n'/ }
  command -v apt-get >/dev/null ||
    give_up "This needs Debian 12: there is no apt-get here that could install $missing."
  local root=()
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || give_up "Neither root nor sudo: let somebody install $missing."
    root=(sudo)
  fi
  echo "Installing $missing" >&2
  mkdir -p "$top/build"
  local log=$top/build/install.log
  # What cannot be had shows when it is installed; an old list may still do.
  "${root[@]}" apt-get update >"$log" 2>&1
  # shellcheck disable=SC2086
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends $missing >>"$log" 2>&1 || {
    grep -E '^(E|W|Err):?' "$log" | tail -20 >&2
    give_up "apt-get cannot install what is missing; is the network there, and is this Debian 12? All it said: $log"
  }
}

# build FOLDER TYPE [TARGET...]: says nothing when nothing has changed. Two builds at once would spoil each other's files,
# so the later one waits.
build() {
  local folder=$top/build/$1 type=$2 quiet=--quiet lock
  shift 2
  exec {lock}>"$folder.lock"
  flock -n "$lock" || { echo "Another build is running; this one waits for it." >&2; flock "$lock"; }
  # What another checkout has built, which was moved or copied here, depends on the files of the old place.
  [ ! -e "$folder/CMakeCache.txt" ] || grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$top" "$folder/CMakeCache.txt" ||
    rm -rf "$folder"
  cmake -S "$top" -B "$folder" -G Ninja -DCMAKE_BUILD_TYPE="$type" >"$folder.log" 2>&1 || {
    cat "$folder.log" >&2
    give_up "The build cannot be set up."
  }
  # The packer always runs, and tells by itself what it has packed. A dry run of build.ninja itself would end where it
  # renews that file.
  ninja -C "$folder" -f <(echo include build.ninja) -n "$@" | grep -qE '(Building|Linking) ' && quiet=
  ninja -C "$folder" $quiet "$@" >&2 || give_up "The build has failed."
  exec {lock}>&-
}

mkdir -p "$top/build"
install_packages
