import { getStateFromPath as read } from 'expo-router/build/fork/getStateFromPath';

type Asked = Parameters<typeof read>;
let last: { path: Asked[0]; options: Asked[1]; place: string; state: ReturnType<typeof read> } | undefined;

/** Where a learner's start leads. The router would look through all screens for it. */
const AT_HOME: ReturnType<typeof read> = {
  routes: [
    {
      name: '__root',
      state: { routes: [{ name: '(tabs)', state: { routes: [{ name: 'preview', path: '/preview' }] } }] },
    },
  ],
};

/**
 * The screens behind an address. The router asks four times while it starts, and reads every screen's address each
 * time. It asks first from nowhere, and then from the place that this has led to.
 */
export function getStateFromPath(...[path, options, segments = []]: Asked) {
  const place = String(segments);
  const isSame = last?.path === path && last.options === options && (!last.place || last.place === place);
  const state = isSame ? last?.state : path === '/preview' ? AT_HOME : read(path, options, segments);
  last = { path, options, place, state };
  return structuredClone(state);
}
