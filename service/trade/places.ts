import { readPinyin } from './pinyin';

/** Cities in China that are written in Pinyin. */
const CHINESE =
  '宁波 长春 重庆 成都 长沙 厦门 佛山 安吉 杭州 义乌 永康 温州 台州 绍兴 嘉兴 湖州 金华 丽水 上海 苏州 无锡 常州 南京 南通 扬州 徐州 深圳 广州 东莞 中山 江门 汕头 潮州 揭阳 福州 泉州 晋江 德化 青岛 济南 临沂 潍坊 烟台 天津 北京 石家庄 沧州 安平 大连 沈阳 武汉 醴陵 郑州 许昌 合肥 南昌 景德镇 昆明 南宁 昆山 太仓 常熟 江阴 慈溪 余姚 海宁 诸暨 玉环 顺德 惠州 珠海 莆田 石狮 衡水 邢台 邯郸 唐山 廊坊 保定 威海 淄博 菏泽 曹县 西宁 兰州 银川 贵阳 太原 海口 平湖 桐乡 海盐 嘉善 长兴 德清 东阳 兰溪 武义 浦江 磐安 永嘉 瑞安 平阳 苍南 龙港 临海 温岭 黄岩 天台 仙居 新昌 嵊州 上虞 柯桥 宁海 象山 奉化 舟山 衢州 龙泉 云和 缙云 青田 张家港 宜兴 丹阳 扬中 靖江 泰兴 泰州 兴化 姜堰 海门 启东 如皋 如东 海安 盐城 东台 大丰 淮安 宿迁 沭阳 连云港 镇江 句容 溧阳 金坛 高邮 仪征 宝应 邳州 汕尾 潮阳 普宁 阳江 湛江 茂名 肇庆 清远 韶关 河源 梅州 云浮 四会 开平 鹤山 台山 增城 花都 番禺 南海 三水 虎门 南安 安溪 惠安 永春 漳州 龙海 福清 长乐 福安 宁德 龙岩 三明 南平 建瓯 武夷山 胶州 即墨 平度 莱西 诸城 寿光 青州 昌邑 高密 安丘 章丘 滕州 枣庄 济宁 曲阜 邹城 泰安 新泰 莱芜 日照 聊城 德州 临清 滨州 东营 龙口 莱州 招远 蓬莱 荣成 文登 乳山 郯城 费县 平邑 莒南 秦皇岛 张家口 承德 任丘 泊头 河间 黄骅 盐山 孟村 安国 高碑店 白沟 清河 南宫 宁晋 平乡 辛集 晋州 高阳 蠡县 雄县 霸州 三河 香河 文安 胜芳 永年 武安 玉田 迁安 景县 枣强 武强 禹州 洛阳 开封 新乡 长垣 安阳 焦作 孟州 濮阳 漯河 临颍 鄢陵 长葛 平顶山 南阳 镇平 信阳 周口 驻马店 商丘 巩义 新郑 偃师 温县 沁阳 芜湖 蚌埠 马鞍山 滁州 天长 宁国 宣城 桐城 安庆 阜阳 亳州 黄山 祁门 铜陵 界首 九江 赣州 南康 上饶 萍乡 宜春 樟树 丰城 抚州 吉安 鹰潭 新余 高安 株洲 湘潭 岳阳 益阳 常德 衡阳 郴州 邵阳 邵东 浏阳 怀化 娄底 宜昌 襄阳 荆州 黄石 大冶 仙桃 潜江 孝感 汉川 咸宁 赤壁 鄂州 十堰 随州 绵阳 德阳 自贡 宜宾 泸州 乐山 眉山 夹江 南充 遂宁 内江 攀枝花 雅安 咸阳 宝鸡 渭南 汉中 安康 榆林 大同 运城 临汾 晋城 平遥 祁县 阳泉 鞍山 海城 营口 丹东 锦州 抚顺 葫芦岛 兴城 延吉 通化 五常 大庆 牡丹江 桂林 柳州 北海 玉林 梧州 横县 凭祥 大理 普洱 玉溪 曲靖 遵义 仁怀 包头 赤峰 天水 贵港 钦州 防城港 百色 贺州 河池 来宾 崇左 贵定 六盘水 安顺 毕节 铜仁 保山 昭通 丽江 临沧 楚雄 红河 文山 广元 资阳 巴中 广安 达州 黄冈 恩施 鹤壁 三门峡 商洛 铜川 延安 宝坻 朔州 忻州 吕梁 长治 晋中 鄂尔多斯 乌海 通辽 呼伦贝尔 本溪 阜新 辽阳 盘锦 铁岭 朝阳 四平 辽源 白山 松原 白城 鸡西 鹤岗 双鸭山 伊春 佳木斯 七台河 黑河 绥化 张家界 永州 淮南 淮北 六安 宿州 池州 三亚 儋州 武威 张掖 平凉 酒泉 庆阳 定西 陇南 石嘴山 吴忠 固原 中卫 江油 邵武 晋安 金乡 江山 三门 织里 南浔 余杭 萧山 临安 富阳 建德 桐庐 小榄 大朗 厚街 乐从 容桂 北滘 勒流 里水 均安 雄安 容城 安新 定州 定兴 涿州 高唐 博兴 邹平 桓台 广饶 临朐 昌乐 巨野 单县 鄄城 临沭 莒县 鹿邑 固始 新密 荥阳 林州 夏邑 虞城 黎川 万载 上栗 攸县 桃江 安化 岑溪 博白 北流 霍山 舒城 砀山 昌黎 东光 吴桥 献县 肃宁 沧县 青县 南皮 故城 饶阳';
/** Provinces, and other cities and ports. */
const OTHERS =
  '浙江 Zhejiang|江苏 Jiangsu|广东 Guangdong|福建 Fujian|山东 Shandong|河北 Hebei|河南 Henan|安徽 Anhui|江西 Jiangxi|湖南 Hunan|湖北 Hubei|四川 Sichuan|陕西 Shaanxi|山西 Shanxi|辽宁 Liaoning|吉林 Jilin|黑龙江 Heilongjiang|广西 Guangxi|云南 Yunnan|贵州 Guizhou|海南 Hainan|甘肃 Gansu|宁夏 Ningxia|新疆 Xinjiang|内蒙古 Inner Mongolia|西安 Xi’an|乐清 Yueqing|哈尔滨 Harbin|乌鲁木齐 Urumqi|拉萨 Lhasa|呼和浩特 Hohhot|雅加达 Jakarta|泗水 Surabaya|巴生 Port Klang|槟城 Penang|曼谷 Bangkok|林查班 Laem Chabang|海防 Haiphong|马尼拉 Manila|仰光 Yangon|吉大港 Chattogram|科伦坡 Colombo|卡拉奇 Karachi|蒙德拉 Mundra|那瓦西瓦 Nhava Sheva|金奈 Chennai|加尔各答 Kolkata|杰贝阿里 Jebel Ali|达曼 Dammam|利雅得 Riyadh|多哈 Doha|科威特 Kuwait|阿巴斯 Bandar Abbas|伊斯坦布尔 Istanbul|伊兹密尔 Izmir|梅尔辛 Mersin|海法 Haifa|贝鲁特 Beirut|亚历山大 Alexandria|塞得港 Port Said|德班 Durban|开普敦 Cape Town|特马 Tema|达累斯萨拉姆 Dar es Salaam|达喀尔 Dakar|卡萨布兰卡 Casablanca|阿尔及尔 Algiers|康斯坦察 Constanta|比雷埃夫斯 Piraeus|科佩尔 Koper|不来梅 Bremerhaven|南安普顿 Southampton|哥德堡 Gothenburg|圣彼得堡 Saint Petersburg|海参崴 Vladivostok|莫斯科 Moscow|敖德萨 Odesa|温哥华 Vancouver|蒙特利尔 Montreal|多伦多 Toronto|萨凡纳 Savannah|休斯敦 Houston|休斯顿 Houston|奥克兰 Auckland|西雅图 Seattle|迈阿密 Miami|卡亚俄 Callao|圣安东尼奥 San Antonio|瓦尔帕莱索 Valparaiso|布宜诺斯艾利斯 Buenos Aires|蒙得维的亚 Montevideo|卡塔赫纳 Cartagena|瓜亚基尔 Guayaquil|布里斯班 Brisbane|东京 Tokyo|大阪 Osaka|仁川 Incheon|高雄 Kaohsiung|基隆 Keelung|汉堡 Hamburg|鹿特丹 Rotterdam|安特卫普 Antwerp|格丁尼亚 Gdynia|格但斯克 Gdansk|勒阿弗尔 Le Havre|费利克斯托 Felixstowe|热那亚 Genoa|巴塞罗那 Barcelona|瓦伦西亚 Valencia|洛杉矶 Los Angeles|长滩 Long Beach|纽约 New York|迪拜 Dubai|吉达 Jeddah|曼萨尼约 Manzanillo|桑托斯 Santos|孟买 Mumbai|悉尼 Sydney|墨尔本 Melbourne|横滨 Yokohama|釜山 Busan|新加坡 Singapore|胡志明 Ho Chi Minh City|拉各斯 Lagos|蒙巴萨 Mombasa|阿克拉 Accra|利马 Lima|阿帕帕 Apapa|约翰内斯堡 Johannesburg|内罗毕 Nairobi|阿比让 Abidjan|开罗 Cairo|阿布扎比 Abu Dhabi|巴士拉 Umm Qasr|阿什杜德 Ashdod|雅典 Athens|华沙 Warsaw|布拉格 Prague|布达佩斯 Budapest|维也纳 Vienna|慕尼黑 Munich|柏林 Berlin|法兰克福 Frankfurt|科隆 Cologne|马赛 Marseille|巴黎 Paris|里昂 Lyon|伦敦 London|利物浦 Liverpool|曼彻斯特 Manchester|都柏林 Dublin|里斯本 Lisbon|波尔图 Porto|马德里 Madrid|米兰 Milan|那不勒斯 Naples|罗马 Rome|斯德哥尔摩 Stockholm|奥斯陆 Oslo|赫尔辛基 Helsinki|哥本哈根 Copenhagen|奥胡斯 Aarhus|塔林 Tallinn|里加 Riga|符拉迪沃斯托克 Vladivostok|芝加哥 Chicago|韦拉克鲁斯 Veracruz|墨西哥城 Mexico City|圣保罗 São Paulo|圣地亚哥 Santiago|波哥大 Bogotá|布埃纳文图拉 Buenaventura|弗里曼特尔 Fremantle|珀斯 Perth|名古屋 Nagoya|首尔 Seoul|吉隆坡 Kuala Lumpur|河内 Hanoi|金边 Phnom Penh|新德里 New Delhi|达卡 Dhaka|阿拉木图 Almaty|塔什干 Tashkent';
const CITIES: Readonly<Record<string, string>> = Object.fromEntries([
  ...CHINESE.split(' ').map((name) => [name, readPinyin(name)]),
  ...OTHERS.split('|').map((line) => line.split(/ (.*)/)),
]);
const endIn = (text: string, name: string): number => text.indexOf(name) + name.length;
/** The most specific known city in a text: "宁波" in "浙江宁波", "马鞍山", not "鞍山"; '' when none is known. */
export const cityIn = (text: string): string =>
  Object.keys(CITIES)
    .filter((name) => text.includes(name))
    .toSorted((a, b) => endIn(text, b) - endIn(text, a) || b.length - a.length)[0] ?? '';

export const cityInEnglish = (text: string): string | undefined => CITIES[cityIn(text)];

const TERMS = 'EXW|FCA|FOB|CFR|CIF|CPT|CIP|DAP|DDP';
export const DELIVERY_TERM = new RegExp(
  String.raw`(${TERMS})\s*([A-Z][a-z]+(?: [A-Z][a-z]+)?|\p{sc=Han}{2,5})`,
  'u',
);
/** A delivery term with its place in English: "FOB Ningbo" for "FOB 宁波" and "宁波 FOB". */
export function deliveryTermIn(text: string): string | undefined {
  const [, term, place = ''] = DELIVERY_TERM.exec(text) ?? [];
  const port = /^[A-Z]/.test(place) ? place : cityInEnglish(place);
  if (port) return `${term} ${port}`;
  const [, before = '', after] = new RegExp(String.raw`(\p{sc=Han}{2,4})\s*(${TERMS})`, 'u').exec(text) ?? [];
  return cityInEnglish(before) && `${after} ${cityInEnglish(before)}`;
}
