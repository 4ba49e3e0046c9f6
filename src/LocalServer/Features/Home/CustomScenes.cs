/*
 * Lets roles buy, describe, publish, find and enter custom scenes. A role's scenes, units and
 * income sit in his SceneBuilder, and the official scenes in Official. There are two ways in:
 * Build opens a scene for editing, and Play opens it for a run. Both put their journey into
 * _allowed before Rooms plans it, because the Planning handler refuses other journeys to such
 * scenes. Only when the journey has gone through do they hand the scene to the new room.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Owning, publishing and finding custom scenes, and the way into them. A role has one published at a time, for a day.</summary>
public sealed class CustomScenes : HomeFeature
{
    const int PageSize = 5;

    static readonly TimeSpan _publishedFor = TimeSpan.FromDays(1);

    /// <summary>The one journey that may lead into a custom scene.</summary>
    Journey? _allowed;

    public CustomScenes(GameWorld world)
        : base(world)
    {
        Base.On<CB_GetSelfCustomSceneViewDataReq>(MsgId.CbGetSelfCustomSceneViewData, (call, _) => call.Reply(DescribeOwn(call.Role)));
        Base.On<CB_GetPublishCustomSceneListReq>(MsgId.CbGetPublishCustomSceneList, List);
        Base.OnUnanswered<CB_CustomSceneBuyReq>(MsgId.CbCustomSceneUnlockScene, Buy);
        Base.OnUnanswered<CB_CustomScenePublishReq>(MsgId.CbCustomScenePbulish, Publish);
        Base.OnUnanswered<CB_CustomSceneEditSceneDesc>(MsgId.CbCustomSceneEditSceneDesc, (role, request) => Describe(role, request, resets: false));
        Base.OnUnanswered<CB_CustomSceneEditSceneDesc>(MsgId.CbCustomSceneResetScene, (role, request) => Describe(role, request, resets: true));
        Base.OnUnanswered<CB_EnterCustomSceneReq>(MsgId.CbEnterCustomScene, (role, request) => request.EditModel ? Build(role, request) : Play(role, request));
        Rooms.Planning += journey =>
        {
            // Without this an ordinary journey could reach these rooms past the checks of Build
            // and Play. A refusal that is already there is kept.
            if (journey != _allowed && journey.Scene?.SceneType is ZqSceneType.CustomSceneEdit or ZqSceneType.CustomSceneFight)
                journey.Refusal ??= GameError.NoSuchScene;
        };
    }

    public List<CustomScene> Official { get; } = [];

    /// <summary>
    /// Only the owner is told, so an official scene sends nothing.
    /// </summary>
    public static void ShowScene(CustomScene scene) =>
        scene.Owner?.Push(MsgId.CbCustomSceneSceneSync, new CB_CustomSceneSceneSync { CustomScenes = { scene.Record() } });

    /// <summary>With the units that everybody has.</summary>
    public SceneBuilder Of(Role role)
    {
        // TryAdd leaves a unit he already has as it is, so a better quality is not set back to 1
        // however often this runs.
        var builder = role.Of<SceneBuilder>();
        foreach (var row in Tables.Rows<Config_CustomUnit>().Where(row => row.IsFirst))
            builder.Items.TryAdd(row.UID, new PbCustomSceneUnitItem { Id = row.UID, Qlty = 1 });
        return builder;
    }

    /// <summary>
    /// Official scenes get half the entries, rounded down: a setting of 5 would give 5 for custom
    /// scenes and 2 for official ones.
    /// </summary>
    int MostPlays(bool isOfficial) => Value(HomeConstant.Entries) / (isOfficial ? 2 : 1);

    BC_GetSelfCustomSceneViewDataResp DescribeOwn(Role role)
    {
        var builder = Of(role);
        // The first is enough, as Publish withdraws the others before it publishes one.
        var published = builder.Scenes.Find(scene => scene.IsPublished(Clock));
        return new BC_GetSelfCustomSceneViewDataResp
        {
            PublishSceneId = published?.Id ?? 0,
            PublishEndTime = published?.End ?? 0,
            PlayerEnterCount = builder.Scenes.Sum(scene => scene.Entries),
            RealTotalIncome = builder.Income,
            CommonChipCount = builder.CommonChips,
            UnitItems = { builder.Items.Values },
            CustomScenes = { builder.Scenes.Select(scene => scene.Record()) },
            SelfEnterCustomCount = Today<Plays>(role).Custom,
            SelfEnterCustomMax = MostPlays(isOfficial: false),
            SelfEnterOfficialCount = Today<Plays>(role).Official,
            SelfEnterOfficialMax = MostPlays(isOfficial: true),
        };
    }

    /// <summary>Pages count from 0, and a filter of 0 lets all through.</summary>
    void List(Call call, CB_GetPublishCustomSceneListReq request)
    {
        // A scene without a guardian has null as its quality, which passes only when the filter is
        // 0.
        static bool Passes(int filter, int? value) => filter == 0 || filter == value;

        var fitting = Official.Concat(Roles.All.SelectMany(role => role.Find<SceneBuilder>()?.Scenes ?? [])).Where(scene => scene.IsPublished(Clock)
            && Passes(request.FilterSceneId, scene.Id) && Passes(request.FilterSceneMode, scene.Mode)
                && Passes(request.FilterFinalUnitQlty, scene.Guardian?.Quality));
        // An unknown sort type falls to the last case and shows the latest published first.
        var pages = ((ZqCustomSortType)request.SortType switch
        {
            ZqCustomSortType.Date => fitting.OrderBy(scene => scene.PublishedAt),
            ZqCustomSortType.Score => fitting.OrderBy(scene => scene.Score),
            ZqCustomSortType.ScoreDesc => fitting.OrderByDescending(scene => scene.Score),
            _ => fitting.OrderByDescending(scene => scene.PublishedAt),
        }).Chunk(PageSize).ToList();
        // An index past the end gives an empty page with the true count: 12 scenes make pages 0 to
        // 2, and asking for 3 brings none.
        call.Reply(new CB_GetPublishCustomSceneListResp
        {
            CustomSceneViewDatas = { (pages.ElementAtOrDefault(request.PageIndex) ?? []).Select(scene => scene.Offer()) },
            CurPageIndex = request.PageIndex,
            TotalPageCount = pages.Count,
        });
    }

    Enum? Buy(Role role, CB_CustomSceneBuyReq request)
    {
        // Only the scene that is played can be bought. The one for building on the same map is
        // looked up in Build.
        if (Tables.Row<Config_Scene>(request.SceneId)?.SceneType != ZqSceneType.CustomSceneFight)
            return GameError.NoSuchScene;
        var builder = Of(role);
        // The price is taken within the condition, and only if he lacks the scene, so a second
        // request for it costs nothing.
        if ((builder.Find(request.SceneId) != null ? HomeError.HasScene : Belongings.Take(role, Gold(Value(HomeConstant.ScenePrice)))) is { } refusal)
            return refusal;
        builder.Scenes.Add(new CustomScene(role, request.SceneId));
        ShowScene(builder.Scenes[^1]);
        return null;
    }

    Enum? Publish(Role role, CB_CustomScenePublishReq request)
    {
        if (Of(role).Find(request.SceneId) is not { } scene)
            return HomeError.NotOwnScene;
        if (request.IsPublish && scene.Guardian == null)
            return HomeError.NoGuardian;
        // Publishing first withdraws all of his scenes, which keeps him to one at a time;
        // withdrawing touches just the one named. Publishing the same scene again starts its day
        // anew.
        foreach (var withdrawn in request.IsPublish ? Of(role).Scenes : [scene])
            withdrawn.PublishedUntil = default;
        if (request.IsPublish)
            (scene.PublishedAt, scene.PublishedUntil) = (Clock.Now, Clock.Now + _publishedFor);
        return null;
    }

    Enum? Describe(Role role, CB_CustomSceneEditSceneDesc request, bool resets)
    {
        // A mode that is neither of the two gets the same refusal as a scene he does not have.
        if (Of(role).Find(request.SceneId) is not { } scene || request.Mode is not (CustomScene.Stroll or CustomScene.Race))
            return HomeError.NotOwnScene;
        // Only a reset has to wait until the scene is withdrawn; description and mode may change
        // while others can enter.
        if (resets && scene.IsPublished(Clock))
            return HomeError.StillPublished;
        (scene.Description, scene.Mode) = (PlayerText.Clean(request.Desc), request.Mode);
        // Remove gets a copy of the list, so taking units out of the scene cannot disturb the list
        // it is working through.
        if (resets)
            SceneBuilding.Remove(scene, [.. scene.Units]);
        else
            ShowScene(scene);
        return null;
    }

    Enum? Build(Role role, CB_EnterCustomSceneReq request)
    {
        // The request must name him as the owner, so nobody can build in another's scene.
        if (request.SceneOwner != role.Guid || Of(role).Find(request.SceneId) is not { } scene)
            return HomeError.NotOwnScene;
        if (scene.IsPublished(Clock))
            return HomeError.StillPublished;
        string map = Tables.Row<Config_Scene>(scene.Id)!.MapName;
        // The scene's id belongs to the room it is played in. Building happens in another room
        // with the same map, so the map name leads from one to the other; each map that can be
        // bought needs such a row.
        int site = Tables.Rows<Config_Scene>().First(row => row.SceneType == ZqSceneType.CustomSceneEdit && row.MapName == map).UID;
        if (Rooms.Travel(_allowed = new Journey(role.Player!, site) { Owner = role.Guid }) is { } refusal)
            return refusal;
        // The room must be told which of his scenes it holds. The destination is there only once
        // Travel has succeeded.
        role.Player!.Destination!.Of<SceneBuilding.Site>().Scene = scene;
        return null;
    }

    /// <summary>A builder may try his own scene at any time, for nothing and to no gain.</summary>
    Enum? Play(Role role, CB_EnterCustomSceneReq request)
    {
        // An owner of 0 means an official scene. An unknown role, or one who has never built,
        // gives null and is refused below.
        var scene = request.SceneOwner == 0 ? Official.Find(known => known.Id == request.SceneId)
            : Roles.Find(request.SceneOwner)?.Find<SceneBuilder>()?.Find(request.SceneId);
        bool isTrial = scene?.Owner == role;
        if (scene == null || !(isTrial || scene.IsPublished(Clock)))
            return HomeError.NotPublished;
        // The room belongs to the one who plays, not to the one who built the scene.
        var journey = _allowed = new Journey(role.Player!, scene.Id) { Owner = role.Guid };
        // The order matters: Admit takes the fee and counts the entry, so it comes after every
        // check that could still stop the journey. A trial skips it and so neither pays nor
        // counts.
        if ((scene.Guardian == null ? HomeError.NoGuardian : Rooms.Plan(journey) ?? (isTrial ? null : Admit(role, scene))) is { } refusal)
            return refusal;
        Rooms.Go(journey);
        role.Player!.Destination!.Of<Hunt>().Begin(scene, isTrial);
        return null;
    }

    /// <summary>
    /// The last gate before Go. The limit is checked before the fee is taken, and the counts rise
    /// only once the fee is paid.
    /// </summary>
    Enum? Admit(Role role, CustomScene scene)
    {
        var plays = Today<Plays>(role);
        if (scene.Owner == null ? plays.Official >= MostPlays(isOfficial: true) : plays.Custom >= MostPlays(isOfficial: false))
            return HomeError.PlayedEnough;
        var fee = Gold(Value(HomeConstant.EntryPrice));
        if (Belongings.Take(role, fee) is { } refusal)
            return refusal;
        scene.Entries++;
        // The builder receives the whole fee, and Income adds up what he has earned. For an
        // official scene the fee goes to nobody.
        if (scene.Owner is { } owner)
        {
            plays.Custom++;
            Belongings.Give(owner, fee);
            Of(owner).Income += (int)fee.Count;
        }
        else
            plays.Official++;
        role.Push(MsgId.BcCustomSceneEnterCountSync, new BC_SelfCustomSceneEnterCountSync
        {
            EnterCustomCount = plays.Custom,
            EnterCustomMax = MostPlays(isOfficial: false),
            EnterOfficialCount = plays.Official,
            EnterOfficialMax = MostPlays(isOfficial: true),
        });
        return null;
    }

    /// <summary>
    /// The two are counted apart because each has its own limit; trials of one's own scene appear
    /// in neither.
    /// </summary>
    sealed class Plays
    {
        public int Custom { get; set; }

        public int Official { get; set; }
    }
}
