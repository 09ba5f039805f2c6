-- A screen of the lobby as a hurried author writes it: numbers for texts and texts for numbers, fractions for whole
-- numbers, last arguments left out, anything for a truth value, classes for their names, and objects that are kept too
-- long. Lua lets all of that pass, so the client has to.

local Shop = {}
Shop.__index = Shop

-- The sprites and the prices, as a cell of a table has them.
local Goods = "191010=12.5;191020=8;191030=30"

local function Add(parent, name, class)
    return LuaUtils.AddComponent(SceneObject.Create(name, parent).transform, class)
end

function Shop.Open(coins)
    local self = setmetatable({ coins = coins, items = {}, time = 0, log = {} }, Shop)
    self.root = SceneObject.Create("Shop")
    UIManager.Instance:AddNormal(self.root.transform)

    local top = self.root.transform
    self.top = top
    self.purse = Add(top, "Purse", RichLabel)
    LuaUtils.SetTextSize(self.purse, 30 * 1.15)
    LuaUtils.SetColor(self.purse, 112233)
    LuaUtils.SetRectSize(self.purse.transform, 65 / 2)
    LuaUtils.SetAnchoredPosition(self.purse, 40, "20" * 1)
    self:ShowCoins()

    self.ring = Add(top, "Ring", CircleLayoutGroup)
    self.ring.RadiusX, self.ring.RadiusY = "300", "200"
    self.scroll = LuaUtils.AddComponent(self.ring.transform, CircleScrollRect)
    self.scroll.circleListGroup = self.ring
    self.scroll.OnChildSelect = function(index) self.chosen = index end
    for sprite, price in Goods:gmatch("(%d+)=([%d.]+)") do
        self:AddItem(sprite, price)
    end
    self.scroll:SetSelectIndex(#self.items / 2)

    self.picture = Add(top, "Picture", RawImage)
    self.model = LuaUtils.CreateObj(190101)
    self.preview = RTManager.Instance:CreatRt(self.model, 1.5, "90", self.picture)
    RTManager.Instance:ResetRt(self.preview, self.model, 1)

    self.clock = Add(top, "Clock", RichLabel)
    local life = LuaUtils.AddComponent(top, LuaComponent)
    life.update = function() self:Tick() end
    life.onDestroy = function() self:ShowCoins() end
    LuaUtils.AddComponent(top, LuaEventHandler).onPointerClick = function(data) self.clicked = data.position end
    return self
end

function Shop:AddItem(sprite, price)
    local item = { price = price, icon = Add(self.ring.transform, sprite, Image) }
    LuaUtils.SetSpriteAtlasInfo(item.icon, sprite)
    item.button = LuaUtils.AddComponent(item.icon.transform, Button)
    item.button.onClick:AddListener(function() self:Buy(item) end)
    item.label = Add(item.icon.transform, "Price", RichLabel)
    LuaUtils.SetText(item.label, price * 2)
    LuaUtils.AppendText(item.label, nil, #self.items)
    LuaUtils.SetActive(item.label, sprite)
    LuaUtils.SetButtonInteractable(item.button, self.coins >= tonumber(price) and item)
    table.insert(self.items, item)
    self.ring:AddItem(item.icon.transform)
end

function Shop:Buy(item)
    LuaUtils.OpenCmdLoading()
    self.coins = self.coins - item.price
    self:ShowCoins()
    LuaUtils.SetImageGray(item.button, item.icon)
    TweenUtil.DoScale(item.icon.transform, Vector3(1.5, 1.5), 0.1, function() table.insert(self.log, "grown") end)
    TweenUtil.DelayCallBack("Shop", 0.2, function()
        LuaUtils.CloseCmdLoading()
        table.insert(self.log, LuaUtils.GetStringFormatByTable("{0} for {1}", { item.icon.sceneObject.name, item.price }))
    end)
end

function Shop:ShowCoins()
    LuaUtils.SetText(self.purse, self.coins)
end

function Shop:Tick()
    self.time = self.time + Time.deltaTime
    self.clock.text = self.time
    WorldTypeHelper.Init(1234567)
    LuaUtils.SetText(self.clock, WorldTypeHelper.GetWord(WorldTypeHelper.RawLength / 2))
    self.isOpen = LuaUtils.IsTimeToOpenActivity("1", "24")
    self.pointed = LuaUtils.Raycast(Camera.main, Input.mousePosition)
    PlayerprefsManager.SetString("shop_time", self.time)
    PlayerprefsManager.SetInt("shop_seconds", self.time)
end

function Shop:Close()
    RTManager.Instance:ReleaseRt(self.preview)
    LuaUtils.DestroyObj(self.model)
    ResManager.Destroy(self.root)
    -- Somebody else still has them.
    self:ShowCoins()
    LuaUtils.SetActive(self.root)
    LuaUtils.SetParent(self.clock, self.top)
    LuaUtils.SetImageGray(self.items[1].button, false)
    LuaUtils.ClearChild(self.top)
    RTManager.Instance:ReleaseRt(self.preview)
    ResManager.Destroy(self.root)
    LuaUtils.DestroyObj(self.root)
end

return Shop
