// The library's own code: there is none to link with.
#include <boost/json/src.hpp>
