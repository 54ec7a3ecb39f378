# Large pages for the libraries that draw: a start touches so much memory that small ones take a tenth of its time. Sourced by the scripts beside the README.
export GLIBC_TUNABLES="${GLIBC_TUNABLES:-glibc.malloc.hugetlb=1}"
