export {
  Paperclip,
  RightTopCircle,
  SearchMagnifyingGlass,
  SparkleGradient,
  UserAdd,
  UsersRotate,
  UserStar,
} from './icons';
export { Line, SvgXml, Text } from './svg';
