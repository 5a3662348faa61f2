/**
 * Lets stylesheets be imported; without a body, whatever they export is `any`.
 */
declare module '*.css'
