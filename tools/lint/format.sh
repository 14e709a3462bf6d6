#!/bin/sh
# Tells where the C++ files differ from .clang-format; with --fix it formats them.
"$(dirname "$0")/../install_packages" clang-format || exit 1
mode='--dry-run --Werror'
[ "$1" != --fix ] || mode=-i
find app art assets cmake engine game tests tools \( -name '*.h' -o -name '*.cpp' \) -print0 |
  xargs -0 -n 20 -P "$(nproc)" clang-format $mode
