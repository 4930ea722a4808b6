import type { CompanyFacts } from './company-facts';
import { readPinyin } from './pinyin';
import { cityIn, cityInEnglish } from './places';
import { translateGoods } from './words';

/** Surnames that are read differently than the same characters elsewhere. */
const SURNAMES: Readonly<Record<string, string>> = Object.fromEntries(
  '单 Shan|曾 Zeng|仇 Qiu|解 Xie|查 Zha|区 Ou|翟 Zhai|覃 Qin'.split('|').map((line) => line.split(' ')),
);
const SURNAME =
  /^(?:欧阳|司马|上官|诸葛|东方|皇甫|尉迟|公孙|慕容|令狐|司徒|夏侯|端木|[王李张刘陈杨黄赵吴周徐孙马朱胡郭何林高罗郑梁谢宋唐许韩邓冯曹彭曾肖萧田董潘袁蔡蒋余于杜叶程魏苏吕丁任卢姚沈钟姜崔谭陆范汪廖石金韦贾夏付傅方邹熊白孟秦邱丘侯江尹薛闫阎段雷龙黎史陶贺毛郝顾龚邵万覃武钱戴严莫孔向汤温康施文牛樊葛邢安齐易乔伍庞颜倪庄聂章鲁岳翟殷詹申欧耿关兰焦俞左柳甘祝包宁尚符舒阮柯纪梅童凌毕单季裴霍涂成苗谷盛曲翁冉骆蓝路游辛靳管柴蒙鲍华喻祁蒲房滕屈饶解牟艾尤阳时穆农司卓古吉缪简车项连芦麦褚娄窦戚岑景党宫费卜冷晏席卫米柏宗瞿桂全佟应臧闵苟邬边卞姬师和仇栾隋商刁沙荣巫寇桑郎甄丛仲虞敖巩明佘池查麻苑迟邝官封谈匡鞠惠荆乐冀胥南班储原栗燕楚鄢劳谌奚皮粟冼蔺楼盘满闻位厉伊仝区郜海阚花权强帅屠豆朴盖练廉禹井祖漆巴丰支卿国狄平计索宣晋相初门云容敬来扈晁芮都普阙浦戈伏鹿薄邸雍辜羊阿乌母裘亓修邰赫杭])(?=\p{sc=Han}{1,2}$)/u;
const LATIN_NAME = /^[A-Z][a-z]+(?: [A-Z][A-Za-z.-]*)*$/;

/** A person's name as foreigners write it: "Yutong Chen" for "陈雨桐"; undefined if the text is no such name. */
export function personInEnglish(name: string): string | undefined {
  if (LATIN_NAME.test(name)) return name;
  const [surname] = SURNAME.exec(name) ?? [];
  return surname && `${readPinyin(name.slice(surname.length))} ${surnameInEnglish(surname)}`;
}
const surnameInEnglish = (surname: string): string => SURNAMES[surname] ?? readPinyin(surname);

/** Users often enter their company's name as their own. */
export const FIRM =
  /\b(?:co|ltd|limited|inc|llc|corp|company|factory|trading|industr\w+|group|tech\w*|international)\b/i;

/** "署名写 Lily Chen", "我叫 Lily Chen", "叫我Lily也行", "公司英文名叫 Bright Harbor". */
const NAME =
  /(?:(?:署名|落款|签名|我的(?:英文)?名字?)(?:[^，。,加]*(?:[改换]成|[写用叫是]))?|我叫|叫我|我是(?:[^，。,]*的|(?=\s*[A-Z][a-z]))|公司名?(?:叫|是)(?=\s*[A-Z])|(?:[司厂业]的?)?英文(?:(?:公司)?名|(?=\s*[A-Z])))[^，。,A-Za-z加不别删去]{0,4}((?!Best|Kind|Warm|Yours)[A-Z][\w&'.-]*(?: [A-Z&][\w&'.-]*)*(?:, (?:Ltd|Inc)\b\.?)?)/;
/** "我叫陈雨桐，在金华……", "署名改成刘洋" */
const CHINESE_NAME =
  /(?:(?:署名|落款|签名)[^，。,加]*(?:[改换]成|[写用叫是])|我叫(?!什么|啥)|我的名字是|(?<![^\s，,。])联系人|我是[^，。,]*(?:的|经理|销售|业务员|主管|总监))[\s：:]*(\p{sc=Han}{2,4})(?=[，,\s在是]|$)/u;
/** "我姓孙", "叫我小李", "宏泰电缆的小周", but not "买轮胎的老外" and "中山的小厂" */
const CALLED = /(?:我姓|[叫是的]我?[小老]|^(?=.总$))((?![外板店厂客公批户型品单企工作微])\p{sc=Han})/u;

/** The name with which a request signs mails. */
export const nameSignedIn = (clause: string): string | undefined =>
  NAME.exec(clause)?.[1] ?? personInEnglish(CHINESE_NAME.exec(clause)?.[1] ?? '');

/** Whether a clause only tells how someone is called. */
export const namesPerson = (clause: string): boolean =>
  [NAME, CHINESE_NAME, CALLED].some((words) => words.test(clause));

/** Reads how the user and his company are called in English: "我姓孙，孙丽华", "我叫梁晓彤，英文名Tina". The latest clause comes last. */
export function readNames(clauses: readonly string[]): Pick<CompanyFacts, 'contact' | 'english'> {
  let [english, own, first, surname] = ['', '', '', ''];
  for (const [at, clause] of clauses.entries()) {
    const [words = '', latin] = NAME.exec(clause) ?? [];
    const isSigned = /署名|落款|签名/.test(clause);
    const called = CALLED.exec(clauses[at - 1] ?? '')?.[1];
    const chinese = personInEnglish(
      called && clause.startsWith(called) ? clause : (CHINESE_NAME.exec(clause)?.[1] ?? ''),
    );
    if (latin && (/[司厂业].*[A-Z]/.test(words) || FIRM.test(latin))) english = latin;
    else if (latin) [first, surname] = [latin, isSigned ? '' : surname];
    else if (chinese) [own, first, surname] = [chinese, isSigned ? '' : first, chinese.split(' ')[1]!];
    else surname = surnameInEnglish(CALLED.exec(clause)?.[1] ?? '') || surname;
  }
  const contact = first && !first.includes(' ') ? `${first} ${surname}`.trim() : first || own;
  return { ...(contact ? { contact } : {}), ...(english ? { english } : {}) };
}

/** The last words of company names. */
const BUSINESSES = new Map(
  '机械 Machinery|机电 Electromechanical|电子 Electronics|电器 Electric|科技 Technology|纺织 Textile|服饰 Apparel|服装 Garment|食品 Food|茶业 Tea|日用品 Commodity|用品 Supplies|五金 Hardware|工具 Tools|塑料 Plastics|塑胶 Plastics|橡胶 Rubber|家具 Furniture|家居 Home Products|工艺品 Crafts|礼品 Gifts|玩具 Toys|包装 Packaging|照明 Lighting|灯饰 Lighting|医疗 Medical|化工 Chemical|建材 Building Materials|陶瓷 Ceramics|玻璃 Glass|金属 Metal|汽配 Auto Parts|新能源 New Energy|农业 Agriculture|贸易 Trading|进出口 Import and Export|国际贸易 International Trading|实业 Industrial|木业 Wood|竹业 Bamboo|石材 Stone|皮革 Leather|皮具 Leather Goods|箱包 Bags|鞋业 Footwear|铝业 Aluminium|钢铁 Steel|铸造 Casting|轴承 Bearings|阀门 Valves|泵业 Pumps|电缆 Cable|纸业 Paper|印刷 Printing|针织 Knitting|渔具 Fishing Tackle|户外 Outdoor|工贸 Industry and Trade|材料 Materials|设备 Equipment|制品 Products|阀业 Valves|门业 Doors|锁业 Locks|伞业 Umbrellas|笔业 Pens|帽业 Headwear|袜业 Hosiery|表业 Watches|毯业 Carpets|车业 Vehicles|瓷业 Ceramics|陶业 Ceramics|药业 Pharmaceutical|酒业 Liquor|乳业 Dairy|果业 Fruit|蜂业 Bee Products|粮油 Grain and Oil|水产 Seafood|生物 Biotechnology|生物科技 Biotechnology|环保 Environmental Protection|环保科技 Environmental Technology|制冷 Refrigeration|智能科技 Intelligent Technology|智能 Intelligent Technology|自动化 Automation|精密 Precision|精工 Precision|传动 Transmission|液压 Hydraulics|家纺 Home Textiles|布艺 Home Textiles|工艺 Crafts|文具 Stationery|体育用品 Sporting Goods|健身 Fitness|钢管 Steel Pipe|铝材 Aluminium|不锈钢制品 Stainless Steel Products|塑料制品 Plastic Products|橡胶制品 Rubber Products|玻璃制品 Glass Products|木制品 Wood Products|竹制品 Bamboo Products|金属制品 Metal Products|纸制品 Paper Products|硅胶制品 Silicone Products|胶业 Adhesives|胶粘 Adhesives|丝网 Wire Mesh|制衣 Garment|模具 Mould|石业 Stone|商贸 Trading|电气 Electric|光电 Optoelectronics|光学 Optical|农机 Agricultural Machinery|重工 Heavy Industry|管业 Pipe|钢构 Steel Structure|塑业 Plastics|铜业 Copper|不锈钢 Stainless Steel|线缆 Cable|染料 Dyestuff|毛绒 Plush|乐器 Musical Instruments|医疗器械 Medical Devices|装备 Equipment|饰品 Jewellery|美妆 Cosmetics|化妆品 Cosmetics|宠物用品 Pet Products|儿童用品 Children’s Products|母婴用品 Baby Products'
    .split('|')
    .map((line) => line.split(/ (.*)/) as [string, string]),
);
const businessAtEnd = (name: string): string =>
  [...BUSINESSES.keys()].filter((words) => name.endsWith(words)).toSorted((a, b) => b.length - a.length)[0] ??
  '';

const PROVINCE =
  /(?:浙江|江苏|广东|福建|山东|河北|河南|安徽|江西|湖南|湖北|四川|陕西|山西|辽宁|吉林|黑龙江|广西|云南|贵州|海南|甘肃)省?/;
const FORM = String.raw`((?:股份|有限)*公司|集团|(?<!工)厂|(?=[的，,。\s]|$))`;
const NAMED = [
  // "公司叫固力胶业", "厂在安平，叫金盾丝网"
  String.raw`(?:(?:公司|厂子?)(?:(?:名字?|全称)?(?:就?叫做?|[：:])|全称是?)\s*|(?<=^|[，,\s])叫)((?![小老])\p{sc=Han}{2,14}?)${FORM}`,
  // "南通棉朵纺织有限公司", "东莞恒卷机械", "我是宏泰电缆的小周", but not "惠州的乐器厂"
  String.raw`(?:^|[我是在和，,：:\s])((?![给为跟向供])(?:(?![的是做在叫])\p{sc=Han}){4,14}?)${FORM}`,
].map((words) => new RegExp(words, 'gu'));
/** The Chinese name of a company in a text, without its province; '' if there is none. */
export function companyNameIn(typed: string): string {
  const text = typed.replace(PROVINCE, '').replace(/(?<=^|[，,\s])公司(?=\p{sc=Han}{4,}公司)/u, '');
  const [called = [], others = []] = NAMED.map((words, at) =>
    Array.from(text.matchAll(words), ({ 1: name = '', 2: form = '', index }) =>
      // Later, "独立纸包装" is no name.
      !at || form || (index < 12 && businessAtEnd(name)) ? name + form : '',
    ),
  );
  return (
    called.find((name) => !personInEnglish(name)) ??
    others.find((name) => name.endsWith('有限公司') || companyNameInEnglish(name)) ??
    ''
  );
}

/** What users say of their companies before their line of business: "外贸服装". */
const NO_BRAND =
  /[外内工商]贸|跨境|专业|[大小中][型厂]|老牌|正规|源头|传统|本地|自[己家]|主[要营打]|出口|[我一]家|新/;
/** A company's name as Chinese companies write it in English: "Nantong Mianduo Textile Co., Ltd."; '' if unclear. */
export function companyNameInEnglish(chinese: string): string {
  const name = chinese.replace(/(?:股份|有限)*公司$|集团$|厂$/, '');
  const city = cityIn(name.slice(0, 3));
  const inCity = name.slice(city.length).replace(/^市/, '');
  // "佛山顺德金悦五金"
  const town = cityIn(inCity.slice(0, 2));
  const rest = inCity.slice(town.length).replace(/^[市区县镇]/, '');
  // "合肥光伏组件厂"
  if (translateGoods(rest)) return '';
  // Most brands have two characters: "蜂源" in "蜂源养蜂用品".
  const goods = translateGoods(rest.slice(2));
  const business = businessAtEnd(rest);
  const brand = goods ? rest.slice(0, 2) : rest.slice(0, -business.length || undefined);
  const line =
    BUSINESSES.get(goods ? rest.slice(2) : business) ??
    goods?.replaceAll(/(?<!’|')\b\p{Ll}/gu, (first) => first.toUpperCase());
  // Without a city, "不锈钢制品" may be goods.
  const isClear =
    brand.length < 4 &&
    !translateGoods(brand) &&
    (city || (line && !translateGoods(name) && !NO_BRAND.test(brand)));
  if (!isClear || !brand) return '';
  const place = [city, town].filter(Boolean).map(cityInEnglish);
  // "沧州铁骏", but not "佛山瓷砖厂"
  if (!line) return rest.length === 2 && !translateGoods(rest) ? [...place, readPinyin(rest)].join(' ') : '';
  return [...place, readPinyin(brand), line, chinese.endsWith('厂') ? 'Factory' : 'Co., Ltd.'].join(' ');
}
