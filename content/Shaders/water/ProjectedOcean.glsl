// The sea of PatchOcean on a grid that covers just what a camera sees of it.
#define PROJECTED
#include PatchOcean
