using Google.Protobuf;
using Google.Protobuf.Reflection;
using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>
/// The classes that scripts know by name: <c>CS.Avatar</c>. All public members of them are open, and those of every object that they hand out.
/// Known by rule are the engine's objects and components, all tables, enumerations and messages, and the network's entities, buses and models.
/// </summary>
public static class NylGenConfig
{
    /// <summary>Of the network, these lead to sockets and to what went over them, and of the tables, these to the loading of assets.</summary>
    static readonly Type[] closed =
    [
        typeof(ServiceAgent), typeof(Login), typeof(ZqNetWork.Protocol), typeof(Dbg),
        typeof(CircularData), typeof(CircularSendData), typeof(CircularReceiveData), typeof(Communication),
        typeof(CircularByteString), typeof(CircularCodedOutputStream),
        typeof(ZqBaseDataSerializer), typeof(RecordFile), typeof(HeadNode),
    ];

    /// <summary>Other classes of the client are known when they are marked <see cref="ForScriptsAttribute"/>.</summary>
    static readonly string[] client =
    [
        "ZqLuaExtensions", "NetTouchScreenKeyboard", "NewLineRendererAnim", "NylCamController", "NylCoreSetting", "NylCountdown", "NylCountup",
        "NylDataMgr", "NylEventListener", "NylEventTrigger", "NylExhibitionBase", "NylGameCommon", "NylGameCore", "NylGradualColor", "NylIpConfig",
        "NylLuaUtils", "NylNetMgr", "NylSceneMgr", "NylSingle", "NylSkillMgr", "NylUiMgr", "NylUiRoleModelShow", "TouchIgnore", "UIGroup",
    ];

    public static void Expose(ScriptHost scripts)
    {
        var own = typeof(NylGenConfig);
        var messages = typeof(Q7GameMessage.Vector3);
        scripts.Classes.Add(own.Assembly, own.Namespace!, client);
        scripts.Classes.Add(own.Assembly, own.Namespace!, type => type.IsEnum || type.IsDefined(typeof(ForScriptsAttribute), false));
        scripts.Classes.Add(typeof(NetBaseDataReader).Assembly, own.Namespace!, type => !closed.Contains(type));
        scripts.Classes.Add(own.Assembly, nameof(ZqNetWork), type => !closed.Contains(type));
        scripts.Classes.Add(messages.Assembly, messages.Namespace!, type => type.IsEnum || type.IsAssignableTo(typeof(IMessage)));
        // What a message's Parser and Descriptor give. One by one, so that the rest of their library stays closed.
        foreach (var type in (Type[])[typeof(MessageParser), typeof(MessageDescriptor), typeof(MessageDescriptor.FieldCollection), typeof(FieldDescriptor)])
            scripts.Classes.Add(type.Name, type);
        // The plain name is that of the engine's vector.
        scripts.Classes.Add("PbVector3", messages);
        scripts.Classes.Add("NylEmptyRaycast", typeof(TouchArea));
        scripts.Classes.AddExtensions(typeof(ZqLuaExtensions));
        ScriptHost.TreatAsBytes<ByteString>(static bytes => bytes.ToByteArray(), ByteString.CopyFrom);
        ScriptHost.FromBytes = MessageOf;
    }

    /// <summary>A message that a script has as it goes over the wire.</summary>
    static IMessage? MessageOf(Type type, byte[] bytes)
    {
        if (!type.IsClass || !type.IsAssignableTo(typeof(IMessage)))
            return null;
        var message = (IMessage)Activator.CreateInstance(type)!;
        message.MergeFrom(bytes);
        return message;
    }
}
