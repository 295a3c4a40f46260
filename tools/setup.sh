# Shared by ./play, ./test and the tools: installs what is missing, and builds.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)
odd='[]["\\#$;*?|<>]'
if [[ $root == *$odd* ]]; then
    echo "Please rename the folder: CMake can't build in \"$root\", for a name has one of [ ] \" \\ # \$ ; * ? | < >" >&2
    exit 1
fi

# Root may build in a folder of his own, or in anybody's where there is no sudo, as in a container.
if ((EUID == 0)) && [[ ${SUDO_UID:-0} != 0 && $(stat -c %u "$root") == "$SUDO_UID" ]]; then
    echo "Please run this without sudo: you couldn't build again what root builds here. If packages are missing, it asks" \
        "for your password itself." >&2
    exit 1
fi

packages=(
    g++ cmake ninja-build ccache mold pkg-config
    libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libegl1 libgl1 libgl1-mesa-dri
    libpango1.0-dev fonts-dejavu-core fonts-noto-color-emoji
    libcurl4-openssl-dev libssl-dev nlohmann-json3-dev libcpp-httplib-dev libsqlite3-dev libgtest-dev
    python3-gi-cairo gir1.2-rsvg-2.0 sox libsox-fmt-mp3
)

install_packages() {
    if ! command -v dpkg-query >/dev/null; then
        echo "This is no Debian or Ubuntu. The build needs what they call: ${packages[*]} nodejs" >&2
        return
    fi
    local installed package missing=() as_root=()
    installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null || true)
    for package in "${packages[@]}"; do
        grep -qxF "installed $package" <<<"$installed" || missing+=("$package")
    done
    command -v node >/dev/null || missing+=(nodejs)
    ((${#missing[@]})) || return 0

    if ((EUID != 0)) && ! command -v sudo >/dev/null; then
        echo "Some packages are missing, and there is no sudo here. An administrator has to run this first:" >&2
        echo "apt-get update && apt-get install --no-install-recommends ${missing[*]}" >&2
        exit 1
    fi
    echo "Installing ${missing[*]}" >&2
    ((EUID == 0)) || as_root=(sudo)
    "${as_root[@]}" apt-get update -qq >&2 || true
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >&2
}

# build PRESET [TARGET...]: whoever comes while that preset is being built waits his turn.
build() {
    local folder=$root/build/$1 preset=$1
    shift
    # After an earlier sudo he would play the old version for good.
    local made
    for made in "$root/build" "$folder"; do
        if [[ -O $root && -e $made && ! -O $made && ! -w $made ]]; then
            echo "Somebody else has built here, perhaps root. This makes it yours again:" >&2
            echo "sudo chown -R \$USER \"$root/build/\"" >&2
            exit 1
        fi
    done
    mkdir -p "$folder"
    # In somebody else's folder one plays what he has built.
    [[ -w $folder ]] || return 0
    {
        flock -n 9 || { echo "This waits for another window, which is building already." >&2 && flock 9; }
        # What is unpacked from an archive keeps its old date, and would pass for built.
        local log=$folder/.ninja_log
        [[ ! -f $log ]] || find "$root"/{CMakeLists.txt,cmake,src,server,tests,tools} -type f -writable \
            -newercm "$log" ! -newer "$log" -exec touch {} + || true
        # CMake goes on with neither a folder that has been moved or copied nor a first time that was cut short.
        [[ -f $folder/build.ninja ]] && grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt" ||
            cmake --fresh -S "$root" --preset "$preset" >&2
        cmake --build "$folder" ${1:+--target "$@"} >&2
    } 9<"$folder"
}

# run_tool NAME [ARGUMENT...]: builds a tool, silently unless that fails, and runs it.
run_tool() {
    local preset=${GROVANTA_PRESET:-release} name=$1 output
    shift
    install_packages
    if ! output=$(build "$preset" "$name" 2>&1); then
        echo "$output" >&2
        exit 1
    fi
    # The software OpenGL driver leaks; leaks are sought by the tests, which draw nothing.
    ASAN_OPTIONS=detect_leaks=0 exec "$root/build/$preset/$name" "$@"
}
