// A library needs one source; floors that are still empty use this file.
