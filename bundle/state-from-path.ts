import { getStateFromPath as read } from 'expo-router/build/fork/getStateFromPath';

type Asked = Parameters<typeof read>;
let last: { path: Asked[0]; options: Asked[1]; place: string; state: ReturnType<typeof read> } | undefined;

/** The screens behind an address. The router asks again and again, and reads every screen's address each time. */
export function getStateFromPath(...[path, options, segments = []]: Asked) {
  const place = String(segments);
  if (last?.path !== path || last.options !== options || last.place !== place)
    last = { path, options, place, state: read(path, options, segments) };
  return structuredClone(last.state);
}
