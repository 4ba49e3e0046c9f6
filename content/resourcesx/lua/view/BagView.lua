local Actions, Config, Goods, Items = require 'bag/Actions', require 'part/Config', require 'part/Goods', require 'part/Items'
local Player, Popup, Views = require 'part/Player', require 'part/Popup', require 'Views'
local Window, Words, Workshop = require 'part/Window', require 'part/Words', require 'bag/Workshop'

local BagView = {}

local BUTTONS = 6

-- The bags by their tab, and the actions of each by their button.
local BAGS = {
    { type = Items.Normal, actions = { Actions.Main, Actions.Improve, Actions.PutAway, Actions.Give, Actions.TakeApart, Actions.Sell },
        none = 'Choose a thing to see\nwhat it can do.' },
    { type = Items.Warehouse, actions = { Actions.TakeOut }, none = 'What you put away from your bag is kept here.' },
    { type = Items.Task, actions = {}, none = 'What you carry for a task will appear here.' },
}

local function fill_place(cell, place)
    Items.Show(cell, '', place.item)
    cell:SetActive('Lock', place.item and place.item.is_bound)
end

function BagView:OnInit()
    self.panel = Window.New(self, 'Bag', { money = true })
    self.shelf, self.details = self.panel:At('Shelf'), self.panel:At('Shelf/Details/Some')
    self.tabs = self.panel:Tabs('Tabs', { 'Bag', 'Warehouse', 'For tasks', 'Workshop' }, function() self:Turn() end)
    self.places = self.shelf:List('Places', fill_place, { key = 'key', choose = function() self:ShowDetails() end })
    self.workshop = Workshop.New(self.panel:At('Workshop'))
    self.panel:OnClick('Store', function() Views.Open(Views.Shop) end)
    self.shelf:Button('Sort', 'SORT', function() Player.Avatar():DoBagSort(self.bag.type) end)
    Items.Watch(self, { 'BagMaxSizeChangeSync', 'QuickUseItemSet' })
end

function BagView:OnShow()
    self.tabs:Choose(1)
end

function BagView:Turn()
    self.bag = BAGS[self.tabs.number]
    self.panel:SetActive('Shelf', self.bag)
    self:Refresh()
    if not self.bag then return end
    self.places:Choose(self.places.rows[1] and self.places.rows[1].item and 1)
    self.places:Reveal(1)
    self:ShowDetails()
end

function BagView:Refresh()
    if not self.bag then return self.workshop:Refresh() end
    local model, places, used = Player.Avatar().SelfbagInfo, {}, 0
    local size, list = math.min(model:GetMaxSize(self.bag.type), Config.Constant('BagMaxCapacity')), model:GetItemList(self.bag.type)
    for number = 1, math.max(size, list.Count) do
        local item = Items.Copy(model:GetItemByIndex(number - 1, self.bag.type))
        -- The choice follows an item wherever it is sorted to.
        places[number], used = { item = item, key = item and item.guid or -number }, used + (item and 1 or 0)
    end
    self.places:Show(places)
    self.shelf:Progress('Used', used, size, ('%d of %d places'):format(used, size))
    self.shelf:SetActive('Enlarge', self.bag.type ~= Items.Task and size < Config.Constant('BagMaxCapacity'))
    self.shelf:Button('Enlarge', 'ENLARGE', function() self:Enlarge(self.bag.type, size) end)
    self:ShowDetails()
end

function BagView:ShowDetails()
    local item = self.places.chosen and self.places.chosen.item
    self.shelf:SetActive('Details/None', not item)
    self.shelf:Write('Details/None', self.bag.none)
    self.details:SetActive('', item)
    if not item then return end
    local facts = { Items.IsGun(item.row) and 'A gun for the tables' or Words.Number(item.count) .. ' here' }
    if item.bonuses then facts[1] = 'Score ' .. Words.Number(item.score) end
    if item.row.NeedLevel > Player.Avatar().Level then facts[#facts + 1] = '<color=#ff9a9a>From level ' .. item.row.NeedLevel .. '</color>' end
    if item.is_bound then facts[#facts + 1] = 'Bound to you' end
    local worth = item.row.CanBeRecycle and '\nSells for ' .. Words.Gold(item.row.SalePrice) .. ' gold' or ''
    Items.Show(self.details, 'Item', item)
    self.details:Write('Name', Items.Title(item))
    self.details:Write('Facts', table.concat(facts, ' · ') .. worth)
    self.details:Write('About', Goods.Of(item.id).about .. (item.bonuses and '\n' .. Items.Bonuses(item) or ''))
    self:ShowActions(item)
end

-- The buttons that are there fill the rows from below, two in each.
function BagView:ShowActions(item)
    local shown = {}
    for number = 1, BUTTONS do
        local action, label, call = self.bag.actions[number], nil, nil
        if action then label, call = action(item) end
        self.details:SetActive('Action' .. number, label)
        if label then
            self.details:Button('Action' .. number, label, call)
            shown[#shown + 1] = self.details:Find('Action' .. number)
        end
    end
    for number, button in ipairs(shown) do
        local from_end, is_alone = #shown - number, number == 1 and #shown % 2 == 1
        button:SetAnchPos((is_alone or from_end % 2 == 1) and 24 or 292, 18 + 82 * (from_end // 2))
        button:SetSize(is_alone and 524 or 256, 76)
    end
end

function BagView:Enlarge(type, size)
    local step, price, missing = Config.Constant('BagStep'), Config.Constant('BagStepPrice'), Config.Constant('BagMaxCapacity') - size
    local function choice(places, is_all)
        local gems = (places + step - 1) // step * price
        local about = ('%d gems for %d places in all'):format(gems, size + places)
        return { id = Goods.Gems, amount = gems, name = places .. ' more places', about = about, is_all = is_all }
    end
    Views.Open(Views.Choose, 'Enlarge', { choice(math.min(step, missing), false), missing > step and choice(missing, true) or nil }, function(chosen)
        Popup.Buy({ thing = chosen.name, price = chosen.amount, currency = Goods.Gems }, function()
            Player.Avatar():DoBagEnlargeGrid(type, chosen.is_all)
        end)
    end)
end

return BagView
