/*
 * Either builds the data from the content or makes a patch between two builds, as the arguments
 * ask, and turns the outcome into the exit code. It is 0 for success, 1 for mistakes in the
 * content or a failure caught below, and 2 for arguments that fit neither form.
 */
using Oxnyl.ContentBuilder;

try
{
    switch (args)
    {
        // The number is parsed in the guard, so "patch a b 0 u" or a number like "x" matches no
        // case and ends in the usage text.
        case ["patch", var oldData, var newData, var number, var updates] when int.TryParse(number, out int patch) && patch > 0:
            var changed = PatchBuild.Run(oldData, newData, patch, updates);
            Console.WriteLine(changed.Count > 0 ? $"Patch {patch} brings {string.Join(", ", changed)}" : $"Patch {patch} is empty: {newData} does not differ from {oldData}");
            return 0;
        case [var content, var output]:
            var build = new ContentBuild(content, output);
            build.Run();
            foreach (string error in build.Errors)
                Console.Error.WriteLine(error);
            return build.Errors.Count == 0 ? 0 : 1;
        default:
            Console.Error.WriteLine(
                """
                Makes the game's data of its content:
                  ContentBuilder <content folder> <data folder>
                Makes a patch from one build of the data to the next, and lists it for the players' programs:
                  ContentBuilder patch <old data> <new data> <patch number, from 1 on> <updates folder>
                """);
            return 2;
    }
}
catch (Exception e) when (e is InvalidOperationException or InvalidDataException or IOException or UnauthorizedAccessException)
{
    // In this form a build shows it among its errors.
    Console.Error.WriteLine($"ContentBuilder: error: {e.Message}");
    return 1;
}
