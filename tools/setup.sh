# Read by ./play and ./test: how to install what a build needs, and how to build.
set -euo pipefail

game_packages=(
    ca-certificates g++ cmake ninja-build ccache mold pkg-config
    libsdl2-dev libsdl2-image-dev libpng-dev zlib1g-dev libfreetype-dev libopenal-dev libvorbis-dev libcurl4-openssl-dev
    libssl-dev libegl-dev libgl-dev libegl1 libgl1 libegl-mesa0 libglx-mesa0 libgl1-mesa-dri
)
developer_packages=(libgtest-dev libgmock-dev libbenchmark-dev openssl xvfb xdotool)

# install PACKAGE...: those of Debian's packages that are missing. Other systems are told what to look for.
install() {
    if ! command -v apt-get >/dev/null; then
        echo "There is no apt here. If the build fails, install what Debian calls: $*"
        return
    fi
    local missing as_root=env
    mapfile -t missing < <(
        dpkg-query -W -f='${Package} ${db:Status-Status}\n' "$@" 2>/dev/null |
            awk '$2 == "installed" { print $1 }' | sort -u | comm -13 - <(printf '%s\n' "$@" | sort -u))
    [ ${#missing[@]} -gt 0 ] || return 0
    [ "$(id -u)" -eq 0 ] || as_root=sudo
    command -v $as_root >/dev/null && echo "Installing ${missing[*]}" && $as_root apt-get update -qq &&
        $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null ||
        echo "As root: apt-get install ${missing[*]}"  # the build can do without some
}

# configure FOLDER [CMAKE ARGUMENTS]: makes a tree ready to build. Ninja itself sees to what changes later, but for two
# things: what was built fits no other compiler, such as an update of it, and no other place. All trees go at once, so
# that ./play never takes away what ./test has just made anew.
configure() {
    local folder=$1 maker
    shift
    maker=$(pwd && LC_ALL=C c++ --version 2>&1) || true  # without one, cmake looks for others
    {
        flock 9  # or a second ./play would take away what the first has just begun
        [ "$maker" = "$(cat build/maker 2>&1)" ] || rm -rf build
        mkdir -p "$folder"
        echo "$maker" >build/maker
    } 9<.
    if [ ! -f "$folder/build.ninja" ] || [ $# -gt 0 ]; then
        flock "$folder" cmake -S . -B "$folder" -G Ninja "$@" >/dev/null || {
            rm -f "$folder"/{CMakeCache.txt,build.ninja}  # ./play needs less than the options that it would find there
            exit 1
        }
    fi
}

# build FOLDER TARGET...: builds what changed, with a line of progress where a person looks on. A second one waits.
build() {
    local folder=$1 quiet=()
    shift
    [ -z "${CI:-}" ] || quiet=(--quiet)
    flock "$folder" ninja -C "$folder" "${quiet[@]}" "$@"
}
