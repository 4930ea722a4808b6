import { BookOpen, CircleQuestionMark, MessageCircle, Newspaper, type LucideIcon } from 'lucide-react';

interface Category {
  label: string;
  color: string;
  Icon: LucideIcon;
}
const OTHER: Category = { label: '提示词', color: '#FC83BC', Icon: MessageCircle };
const CATEGORIES: Partial<Record<string, Category>> = {
  news: { label: '资讯', color: '#7590FD', Icon: Newspaper },
  ask: { label: '问一问', color: '#40D2BF', Icon: CircleQuestionMark },
  try: { label: '试一试', color: '#FC83BC', Icon: MessageCircle },
  help: { label: '帮助', color: '#FFCB3E', Icon: BookOpen },
};

export const categoryOf = (type: string | null | undefined): Category => CATEGORIES[type ?? ''] ?? OTHER;
