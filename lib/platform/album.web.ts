/** A browser keeps no photos: they are files like all others. */
export { saveFile as savePhoto } from './save-file.web';
