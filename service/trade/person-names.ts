import lines from './pinyin.txt?raw';

const PINYIN = new Map(
  lines
    .trim()
    .split('\n')
    .flatMap((line) => {
      const [syllable = '', signs = ''] = line.split(' ');
      return Array.from(signs, (sign) => [sign, syllable] as const);
    }),
);
/** Surnames that are read differently than the same characters elsewhere. */
const SURNAMES: Readonly<Record<string, string>> = {
  单: 'shan',
  曾: 'zeng',
  仇: 'qiu',
  解: 'xie',
  查: 'zha',
  区: 'ou',
  翟: 'zhai',
  覃: 'qin',
};
const SURNAME =
  /^(?:欧阳|司马|上官|诸葛|东方|皇甫|尉迟|公孙|慕容|令狐|司徒|夏侯|端木|[王李张刘陈杨黄赵吴周徐孙马朱胡郭何林高罗郑梁谢宋唐许韩邓冯曹彭曾肖萧田董潘袁蔡蒋余于杜叶程魏苏吕丁任卢姚沈钟姜崔谭陆范汪廖石金韦贾夏付傅方邹熊白孟秦邱丘侯江尹薛闫阎段雷龙黎史陶贺毛郝顾龚邵万覃武钱戴严莫孔向汤温康施文牛樊葛邢安齐易乔伍庞颜倪庄聂章鲁岳翟殷詹申欧耿关兰焦俞左柳甘祝包宁尚符舒阮柯纪梅童凌毕单季裴霍涂成苗谷盛曲翁冉骆蓝路游辛靳管柴蒙鲍华喻祁蒲房滕屈饶解牟艾尤阳时穆农司卓古吉缪简车项连芦麦褚娄窦戚岑景党宫费卜冷晏席卫米柏宗瞿桂全佟应臧闵苟邬边卞姬师和仇栾隋商刁沙荣巫寇桑郎甄丛仲虞敖巩明佘池查麻苑迟邝官封谈匡鞠惠荆乐冀胥南班储原栗燕楚鄢劳谌奚皮粟冼蔺楼盘满闻位厉伊仝区郜海阚花权强帅屠豆朴盖练廉禹井祖漆巴丰支卿国狄平计索宣晋相初门云容敬来扈晁芮都普阙浦戈伏鹿薄邸雍辜羊阿乌母裘亓修邰赫杭])(?=\p{sc=Han}{1,2}$)/u;
const LATIN_NAME = /^[A-Z][a-z]+(?: [A-Z][A-Za-z.-]*)*$/;
const capitalized = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

const read = (signs: string): string => Array.from(signs, (sign) => PINYIN.get(sign) ?? '').join('');

/** A person's name as foreigners write it: "Yutong Chen" for "陈雨桐"; undefined if the text is no such name. */
export function personInEnglish(name: string): string | undefined {
  if (LATIN_NAME.test(name)) return name;
  const [surname] = SURNAME.exec(name) ?? [];
  if (!surname) return undefined;
  return `${capitalized(read(name.slice(surname.length)))} ${capitalized(SURNAMES[surname] ?? read(surname))}`;
}
