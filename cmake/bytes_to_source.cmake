# cmake -D FILE=... -D OUT=... -D HEADER=... -D FUNCTION=... -P bytes_to_source.cmake: the bytes of a file as source.
file(READ ${FILE} hex HEX)
string(REGEX REPLACE "(................................)" "\\1\n" hex "${hex}")
string(REGEX REPLACE "([0-9a-f][0-9a-f])" "0x\\1," hex "${hex}")
file(WRITE ${OUT} "#include \"${HEADER}\"\n\nnamespace {\nconst unsigned char bytes[] = {\n${hex}};\n}\n
std::span<const std::byte> engine::${FUNCTION}() { return std::as_bytes(std::span(bytes)); }\n")
