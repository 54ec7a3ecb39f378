# Large pages for the libraries that draw: a start touches so much memory that small ones take a tenth of its time. Sourced by the scripts beside the README.
export GLIBC_TUNABLES="${GLIBC_TUNABLES:-glibc.malloc.hugetlb=1}"
# What the runtime compiles or mends while it runs lies at one place in memory, not at a second one for writing: a start takes an eighth less time, and the game 50 MB less.
export DOTNET_EnableWriteXorExecute="${DOTNET_EnableWriteXorExecute:-0}"
