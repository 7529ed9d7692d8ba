import { router } from 'expo-router';
import { useState } from 'react';
import { useTextParam } from '@/lib/route-params';

/**
 * What the screen before asked for by a parameter, as `autoContinue=1`. It is taken out of the address before it is
 * done, since coming back or a reload would ask for it again.
 */
export function useAskedOnce(name: string) {
  const isInAddress = useTextParam(name) === '1';
  const [isAsked] = useState(isInAddress);
  return { isAsked, isInAddress, takeOut: () => router.setParams({ [name]: undefined }) };
}
