-- Whom the player has invited since a window was opened. An invitation that the servers refuse does not count.
local Invitations = {}
Invitations.__index = Invitations

-- send(role) invites; changed() is called when it has been, and when it was refused.
function Invitations.New(view, send, changed)
    return setmetatable({ view = view, send = send, changed = changed, invited = {} }, Invitations)
end

-- What the button for a role says and does.
function Invitations:ButtonFor(role)
    if self.invited[role] then return 'ASKED' end
    return 'INVITE', function() self:Invite(role) end
end

function Invitations:Invite(role)
    local invited = self.invited
    invited[role] = true
    self.view:Request(function() self.send(role) end, function(is_refused)
        invited[role] = not is_refused
        self.changed()
    end)
    self.changed()
end

function Invitations:Forget()
    self.invited = {}
end

return Invitations
