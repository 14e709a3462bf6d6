#!/bin/sh
# Tells where the C++ files differ from .clang-format; with --fix it formats them.
mode='--dry-run --Werror'
[ "$1" != --fix ] || mode=-i
git ls-files -z --cached --others --exclude-standard '*.h' '*.cpp' |
  xargs -0 -n 20 -P "$(nproc)" clang-format $mode
