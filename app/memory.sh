# Sourced by the scripts beside the README.
# Pieces from 1 MB on go back to the system at once, and threads share what lies between: the game holds 60 MB less after all places were visited.
# What a processor that draws needs for one picture stays for the next: to get it anew each time took a thousand visits to the system.
export GLIBC_TUNABLES="${GLIBC_TUNABLES:-glibc.malloc.mmap_threshold=1048576:glibc.malloc.arena_max=2:glibc.malloc.trim_threshold=33554432}"
# What the runtime compiles or mends while it runs lies at one place in memory, not at a second one for writing: a start takes an eighth less time, and the game 50 MB less.
export DOTNET_EnableWriteXorExecute="${DOTNET_EnableWriteXorExecute:-0}"
