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
                Check(row, "", message => table.Report(line, message));
                if (row is Config_UI { bLuaView: true } view && MissingScript(view) is { } script)
                    table.Report(line, $"{view.Path} has no script: its root asks for lua/{script}.lua");
            }
        }
    }

    void Check(object record, string within, Action<string> report)
    {
        foreach (var column in Columns.Of(record.GetType()))
        {
            var named = column.GetCustomAttribute<PathOfAttribute>();
            object? value = column.GetValue(record);
            foreach (object? item in value as Array ?? new[] { value })
            {
                if (item is string { Length: > 0 } path && named != null)
                {
                    if (Find(named.Folder + path, named.Kind) == null)
                        report($"{within}{column.Name}: there is no {named.Kind.ToString().ToLowerInvariant()} \"{named.Folder}{path}\"");
                }
                else if (item != null && Columns.IsRecord(item.GetType()))
                    Check(item, $"{within}{column.Name}.", report);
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
    string? MissingScript(Config_UI view) =>
        Find(view.Path, PathKind.Template) is { } template && templates.RootNameOf(template) is { } name
        && Find("view/" + name, PathKind.Script) == null
            ? "view/" + name
            : null;
}
