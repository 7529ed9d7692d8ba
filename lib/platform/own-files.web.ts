/** A browser has no documents of the app's own. */
export async function keepOwnFile(_folder: string, _name: string, _uri: string) {
  throw new Error('当前环境不支持保存本地头像');
}
export function deleteOwnFile(_folder: string, _name: string) {}
export const addressOfOwnFile = (_folder: string, name: string) => name;
