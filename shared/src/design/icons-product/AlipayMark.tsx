import { useId } from 'react';

export function AlipayMark({ size = 24, color = '#1677FF' }: { size?: number; color?: string }) {
  const id = useId();
  return (
    <svg width={size} height={size} viewBox="0 0 24 24" aria-hidden>
      <mask id={id}>
        <path fill="#fff" d="M0 0H24V24H0Z" />
        <path
          fill="none"
          stroke="#000"
          strokeWidth="1.800"
          d="M6 7.200H18M12 4.200V10.600M7.400 10.600H16.400C15.500 14.600 12.600 17.900 9.200 17.900C7.200 17.900 5.900 16.900 5.900 15.600S7.100 13.300 8.900 13.300C12.400 13.300 16.500 15.600 23 18.400"
        />
      </mask>
      <rect mask={`url(#${id})`} fill={color} x="1.500" y="1.500" width="21" height="21" rx="5" />
    </svg>
  );
}
