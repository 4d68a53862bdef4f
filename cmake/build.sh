# What ./play, ./test and .ci/run share. They set `root`, the project's folder.

packages="cmake ninja-build g++ ccache pkg-config
    libsdl2-dev libepoxy-dev libglm-dev libfreetype-dev libharfbuzz-dev nlohmann-json3-dev libstb-dev libtinygltf-dev
    libgtest-dev libgmock-dev libbenchmark-dev
    libgl1-mesa-dri librsvg2-bin fonts-dejavu-core fonts-open-sans"

install_packages() {
    command -v dpkg-query >/dev/null || return 0 # another system: cmake names what is missing
    local installed missing="" package as_root=""
    installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $packages 2>/dev/null || true)
    for package in $packages; do
        grep -qx "installed $package" <<<"$installed" || missing+=" $package"
    done
    [ -n "$missing" ] || return 0
    echo "Kestrune needs these packages and installs them now:$missing"
    if [ "$(id -u)" != 0 ]; then
        echo "This takes sudo, which may ask for your password."
        as_root=sudo
    fi
    $as_root apt-get update -qq
    $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -qq --no-install-recommends $missing >/dev/null
}

# build PRESET [TARGET...]
build() {
    local preset=$1
    shift
    install_packages
    cd "$root"
    if [ ! build/$preset/build.ninja -nt CMakePresets.json ]; then
        cmake --preset "$preset" >/dev/null
    fi
    # Ninja tells its progress on one line of a terminal; elsewhere it only tells what went wrong.
    local quiet=()
    [ -t 1 ] || quiet=(-- --quiet)
    cmake --build --preset "$preset" ${1:+--target "$@"} "${quiet[@]}"
    cd "$OLDPWD"
}
