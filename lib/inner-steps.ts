import { type Href, router, useNavigation } from 'expo-router';
import { useState } from 'react';

/**
 * Steps within a page that every way back takes back, a browser's too: each is the same page once more, with other
 * parameters.
 */
export function useInnerSteps() {
  const navigation = useNavigation();
  const [beneath] = useState(() => {
    const { routes = [], index = 0 } = navigation.getState() ?? {};
    const isSame = ({ name }: { name: string }) => name === routes[index]?.name;
    return index - 1 - routes.slice(0, index).findLastIndex((route) => !isSame(route));
  });
  return {
    /** How many have been taken on the way here. */
    beneath,
    /** Takes another; a second press finds this page no longer in front. */
    on(page: Href) {
      if (navigation.isFocused()) router.push(page);
    },
    /** Takes back so many, or goes on from here with other parameters where the page was opened in the middle. */
    back(count: number, params: Record<string, string | undefined>) {
      if (count > beneath) router.setParams(params);
      else if (count) router.dismiss(count);
    },
  };
}
