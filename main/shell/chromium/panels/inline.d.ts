/** Files that the build puts into the program as text. */
declare module "*.css?inline" {
  const css: string;
  export default css;
}
declare module "*.woff2?inline" {
  const dataUrl: string;
  export default dataUrl;
}
