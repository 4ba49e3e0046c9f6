local Popup, Words = require 'part/Popup', require 'part/Words'
local Player = require 'part/Player'

local BagPage = {}
BagPage.__index = BagPage

function BagPage.New(view, part)
    local self = setmetatable({ view = view, part = part }, BagPage)
    local function grid(path, is_giving, empty)
        return part:List(path, function(cell, item)
            cell:Item('', item.id, item.count)
            cell:OnClick('', function()
                local question = { title = is_giving and 'Give' or 'Take', button = is_giving and 'GIVE' or 'TAKE', item = item.id, most = item.count }
                Popup.Amount(question, function(count) Player.Avatar():OnPresentGuild(item.guid, is_giving, count) end)
            end)
        end, { empty = empty })
    end
    self.shared, self.own = grid('Shared', false, 'What members give will appear here.'), grid('Own', true, 'You have nothing that can be given away.')
    view:HearOn(self, { BagGuildTask = self.OnShared, SummaryGuildTask = self.OnSummary, BhvChangeBagItem = self.Show })
    return self
end

function BagPage:Fetch()
    Player.Avatar():OnGetGuildBag()
    Player.Avatar():OnSummaryGuild(self.view.guild)
end

function BagPage:OnShared(records)
    local shared = {}
    for _, item in ipairs(records) do shared[#shared + 1] = { guid = item.Itemguid, id = item.Itemid, count = item.Itemnum } end
    self.shared:Show(shared)
end

function BagPage:Show()
    local own = {}
    for _, item in ipairs(Player.Avatar().SelfbagInfo.ItemList) do
        local row = CS.Config_Props.GetData(item.ItemId)
        local is_present = row and row.CanBeGiving and not item.IsBind and row.ItemType ~= CS.ZqMaterialMajorType.Equip
        if is_present then own[#own + 1] = { guid = item.ItemGuid, id = item.ItemId, count = item.ItemCount } end
    end
    self.own:Show(own)
end

function BagPage:OnSummary(given)
    local rule = self.view:IsPresident() and 'As the president you take what you like.' or 'You can take things of the same worth.'
    self.part:Write('Share', ('You have given things worth <color=#ffe27a>%s</color>. %s'):format(Words.Gold(given), rule))
end

return BagPage
