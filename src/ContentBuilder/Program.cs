using Oxnyl.ContentBuilder;

if (args is not [var content, var output])
{
    Console.Error.WriteLine("Makes the game's data of its content. Usage: ContentBuilder <content folder> <data folder>");
    return 2;
}
var build = new ContentBuild(content, output);
build.Run();
foreach (string error in build.Errors)
    Console.Error.WriteLine(error);
return build.Errors.Count == 0 ? 0 : 1;
