# Read by ./play and ./test: installs what the build needs and is not there yet, and defines how to build.
set -euo pipefail

packages=(
    g++ cmake ninja-build ccache mold pkg-config
    libgtest-dev libgmock-dev libbenchmark-dev
    libsdl2-dev libsdl2-image-dev libfreetype-dev libopenal-dev libvorbis-dev libcurl4-openssl-dev
    libegl-dev libgl-dev libegl1 libgl1 libegl-mesa0 libglx-mesa0 libgl1-mesa-dri
)

missing=()
for package in "${packages[@]}"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q "ok installed" || missing+=("$package")
done
if [ ${#missing[@]} -gt 0 ]; then
    echo "Installing ${missing[*]}"
    as_root=()
    [ "$(id -u)" -eq 0 ] || as_root=(sudo)
    "${as_root[@]}" apt-get update -qq
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
fi

# build_tree FOLDER [CMAKE ARGUMENTS]: configures once, then builds what changed.
build_tree() {
    local folder=$1
    shift
    [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "$@" >/dev/null
    ninja -C "$folder" --quiet
}
