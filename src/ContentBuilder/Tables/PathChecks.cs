using System.Reflection;
using Oxnyl.Client;
using Oxnyl.Engine;

namespace Oxnyl.ContentBuilder;

/// <summary>What the tables say about the assets: each path names one of the right kind, and each view has its script.</summary>
sealed class PathChecks(AssetIndex assets, TemplateConverter templates)
{
    public void Run(IEnumerable<TableText> tables)
    {
        foreach (var table in tables)
        {
            foreach (var (row, line) in table.Rows)
            {
                foreach (var (column, name, value) in Columns.Values(row))
                {
                    if (value is string { Length: > 0 } path && column.GetCustomAttribute<PathOfAttribute>() is { } named
                        && Find(named.Folder + path, named.Kind) == null)
                        table.Report(line, $"{name}: there is no {named.Kind.ToString().ToLowerInvariant()} \"{named.Folder}{path}\"");
                }
                if (row is Config_UI view && ScriptMistake(view) is { } mistake)
                    table.Report(line, mistake);
            }
        }
    }

    /// <summary>Looks where the game does: a scene has a folder of its own, the scripts share one, all else lies below "explorer".</summary>
    SourceFile? Find(string path, PathKind kind) =>
        assets.At((kind == PathKind.Scene ? path : kind == PathKind.Script ? "lua" : "explorer") + "/" + path).FirstOrDefault(file => kind switch
        {
            PathKind.Scene => file.Ending == ".scene",
            PathKind.Script => file.Ending == ".lua",
            PathKind.Template => Converters.MakesA(typeof(SceneObject), file.Ending),
            PathKind.Picture => Converters.MakesA(typeof(Sprite), file.Ending),
            PathKind.Sound => Converters.MakesA(typeof(SoundClip), file.Ending),
            _ => true,
        });

    /// <summary>Null also when the template is missing or has a mistake, which is told by itself.</summary>
    string? ScriptMistake(Config_UI view)
    {
        if (Find(view.Path, PathKind.Template) is not { } template || templates.RootNameOf(template) is not { } name)
            return null;
        bool hasScript = Find("view/" + name, PathKind.Script) != null;
        return hasScript == view.bLuaView ? null
            : hasScript ? $"{view.Path} has a script, lua/view/{name}.lua, so its row needs bLuaView = yes"
            : $"{view.Path} has no script: its root asks for lua/view/{name}.lua";
    }
}
