-- The own home at a glance, or the offer to buy one.
local Config, Goods, Home = require 'part/Config', require 'part/Goods', require 'home/Home'
local Player, Popup = require 'part/Player', require 'part/Popup'

local OwnPage = {}
OwnPage.__index = OwnPage

local HOUSE_FIGURE, DESCRIPTION_LETTERS, ADDRESS_LETTERS = 360000, 120, 30

local gate = CS.Gate.Instance

function OwnPage.New(view, page)
    return setmetatable({ view = view, page = page, show = page:Showcase('Picture/Show') }, OwnPage)
end

function OwnPage:Line(path, title, words, label, call)
    local line = self.page:At('Own/' .. path)
    line:Write('Title', title)
    line:WritePlain('Words', words)
    line:Button('Change', label, call)
end

function OwnPage:ShowText(name, text, limit, request)
    self:Line(name, name, text ~= '' and text or 'Nothing yet', 'CHANGE', function()
        local question = { title = name, message = 'Visitors read this at your door.', text = text, limit = limit, may_be_empty = true }
        Popup.Text(question, function(answer) request(gate, answer) end)
    end)
end

function OwnPage:ShowLevel(home)
    local part, level = self.page:At('Own/Level'), home.m_HomeUid
    local needed, can_rise = level * Config.Constant('HomeLevelNeeds'), level < Config.Constant('HomeMostLevel')
    part:Write('Title', can_rise and ('Prosperity for level %d'):format(level + 1) or 'Your home has the highest level')
    part:Progress('Progress', home.m_Prosperity, can_rise and needed or home.m_Prosperity)
    part:SetActive('Price', can_rise)
    part:Price('Price', Goods.Gold, level * Config.Constant('HomeLevelPrice'), Player.Avatar().GambleGold)
    part:Button('Raise', 'LEVEL UP', can_rise and home.m_Prosperity >= needed and function() gate:DoHomeLevelUp() end)
end

function OwnPage:Show()
    local page, home = self.page, Home.Own()
    self.show:Thing(HOUSE_FIGURE, 'Home/House')
    page:SetActive('None', not home)
    page:SetActive('Own', home)
    page:SetActive('Picture/Price', not home)
    if not home then
        local price = Config.Constant('HomePrice')
        page:Price('Picture/Price', Goods.Gold, price, Player.Avatar().GambleGold)
        return page:Button('Picture/Enter', 'BUY HOME', function() Popup.Buy({ thing = 'a home', price = price }, function() gate:DoBuyNewHome() end) end)
    end
    page:Button('Picture/Enter', 'GO HOME', function()
        self.view:Close()
        Home.Visit(home.m_OwnerGuid)
    end)
    Home.Figures(page:At('Own/Figures'), home)
    self:ShowText('Description', home.m_Description, DESCRIPTION_LETTERS, gate.DoHomeChangeDescription)
    self:ShowText('Address', home.m_LocationAddress, ADDRESS_LETTERS, gate.DoHomeChangeLocationAddress)
    self:ShowLevel(home)
    if not Home.Where(home) then return self:Line('House', 'House in the town', 'None yet', 'FIND ONE', function() self.view.tabs:Choose('Town') end) end
    self:Line('House', 'House in the town', Home.Where(home), 'GIVE UP', function()
        Popup.Sure('Title deed', 'Give up your house in the town for a title deed? It pays for any free house. You keep your home and furniture.', 'GIVE UP',
            function() gate:DoHomeChangeToTitleDeed() end)
    end)
end

return OwnPage
