"""The studio: everything that asset scripts share. See ../README.md."""
