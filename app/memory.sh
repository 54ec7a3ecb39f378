# Large pages for the libraries that draw: a start touches so much memory that small ones take a tenth of its time. For the
# same reason what they give back is kept for their next wish, up to 64 MB, and not fetched from the system anew. Sourced by the scripts beside the README.
export GLIBC_TUNABLES="${GLIBC_TUNABLES:-glibc.malloc.hugetlb=1:glibc.malloc.mmap_threshold=33554432:glibc.malloc.trim_threshold=67108864:glibc.malloc.arena_max=1}"
# What the runtime compiles or mends while it runs lies at one place in memory, not at a second one for writing: a start takes an eighth less time, and the game 50 MB less.
export DOTNET_EnableWriteXorExecute="${DOTNET_EnableWriteXorExecute:-0}"
