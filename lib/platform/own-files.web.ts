/** A browser has no documents of the app's own. */
export async function keepOwnFile(_folder: string, _name: string, _uri: string): Promise<string> {
  throw new Error('当前环境不支持保存本地头像');
}
export function deleteOwnFile(_uri: string) {}
