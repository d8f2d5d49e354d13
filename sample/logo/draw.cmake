# Draws the logos of the first scene: cmake -DFROM=folder -DTO=folder -P draw.cmake
file(MAKE_DIRECTORY ${TO})
file(GLOB figures ${FROM}/*.csb)
file(COPY ${figures} DESTINATION ${TO})
file(GLOB drawings ${FROM}/*.svg)
foreach(drawing ${drawings})
    get_filename_component(name ${drawing} NAME_WE)
    execute_process(COMMAND rsvg-convert --output ${TO}/${name}.png ${drawing} COMMAND_ERROR_IS_FATAL ANY)
endforeach()
