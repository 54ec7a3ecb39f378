#!/usr/bin/env bash
# Makes sure that this machine can build and draw the game, or says what it lacks.
set -eu

if ! dotnet --list-sdks 2>/dev/null | grep -q '^1[0-9]\.'; then
    echo "The .NET SDK 10 is missing. Get it from https://dot.net/download and try again." >&2
    exit 1
fi

if [ "$(uname)" = Linux ]; then
    there=$(PATH=$PATH:/sbin:/usr/sbin ldconfig -p)
    missing=
    while read -r file package; do
        case $there in *"$file"*) ;; *) missing="$missing $package" ;; esac
    done <<END
libGL.so.1 libgl1
libEGL.so.1 libegl1
libGLESv2.so.2 libgles2
libOpenGL.so.0 libopengl0
libXcursor.so.1 libxcursor1
libXi.so.6 libxi6
libXrandr.so.2 libxrandr2
libXss.so.1 libxss1
libxkbcommon.so.0 libxkbcommon0
END
    if [ -n "$missing" ]; then
        if [ "$(id -u)" = 0 ] && command -v apt-get >/dev/null; then
            echo "Installing$missing" >&2
            apt-get update -qq && DEBIAN_FRONTEND=noninteractive apt-get install -qq -y --no-install-recommends $missing >/dev/null
        else
            echo "The game may need these packages, here called as in Debian:$missing" >&2
        fi
    fi
fi
