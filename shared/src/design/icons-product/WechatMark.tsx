import { useId } from 'react';

/** The sign of WeChat, for signing in and binding with it. */
export function WechatMark({ size = 24, color = '#07C160' }: { size?: number; color?: string }) {
  const id = useId();
  return (
    <svg width={size} height={size} viewBox="0 0 24 24" aria-hidden>
      <mask id={id}>
        <path fill="#fff" d="M0 0H24V24H0Z" />
        <ellipse cx="16.200" cy="15" rx="7.300" ry="6.300" />
        <circle cx="6.800" cy="7.500" r="1.150" />
        <circle cx="11.900" cy="7.500" r="1.150" />
      </mask>
      <path
        mask={`url(#${id})`}
        fill={color}
        d="M9.300 2.500C4.700 2.500 1 5.600 1 9.500C1 11.700 2.200 13.600 4.100 14.900L3.300 17.400L6.200 15.900C7.200 16.200 8.200 16.400 9.300 16.400C13.900 16.400 17.600 13.300 17.600 9.500S13.900 2.500 9.300 2.500Z"
      />
      <path
        fill={color}
        fillRule="evenodd"
        d="M16.200 9.600C12.600 9.600 9.700 12 9.700 15S12.600 20.400 16.200 20.400C17 20.400 17.800 20.300 18.500 20.100L20.900 21.400L20.300 19.300C21.800 18.300 22.700 16.700 22.700 15C22.700 12 19.800 9.600 16.200 9.600ZM14.100 14.200A.95.95 0 1 0 14.100 12.300A.95.95 0 0 0 14.100 14.200ZM18.300 14.200A.95.95 0 1 0 18.300 12.300A.95.95 0 0 0 18.300 14.200Z"
      />
    </svg>
  );
}
