/** Written by tools/componentTags.mjs: every component of this folder by its tag, and those of the component library. */
type Vant = typeof import('vant')
type VantTags = { [Name in keyof Vant as `Van${Name}`]: Vant[Name] }

declare module 'vue' {
  export interface GlobalComponents extends VantTags {
    BlankPage: typeof import('./blank-page.vue')['default']
    ListEnd: typeof import('./list-end.vue')['default']
    PageHeader: typeof import('./page-header.vue')['default']
  }
}

export {}
