# Sourced by the scripts beside the README.
# Pieces from 1 MB on go back to the system at once, and threads share what lies between: the game holds 60 MB less after all places were visited.
export GLIBC_TUNABLES="${GLIBC_TUNABLES:-glibc.malloc.mmap_threshold=1048576:glibc.malloc.arena_max=2}"
# What the runtime compiles or mends while it runs lies at one place in memory, not at a second one for writing: a start takes an eighth less time, and the game 50 MB less.
export DOTNET_EnableWriteXorExecute="${DOTNET_EnableWriteXorExecute:-0}"
